// The shop in which members spend their silver.
import { Shop } from '../../app/model/shop';
import type { Api } from '../api';
import { wares } from '../world/catalogue';

/**
 * Lists the wares with what is sold and whether the viewer could take them, and passes an exchange
 * on to the shop.
 */
export function shopRoutes(api: Api) {
  const { shop } = api.world;

  // The shop gets wares[i] because the unpacked copy has lost its stock, which goes out as total.
  api.get('shop', ({ viewer }) =>
    wares.map(({ stock, ...ware }, i) =>
      Shop.toJson(
        Shop.create({
          ...ware,
          total: stock,
          sell: shop.sold(wares[i]),
          order: i + 1,
          status: true,
          startTime: 1_735_689_600,
          endTime: 2_051_222_400,
          exchange: shop.objection(wares[i], viewer) === undefined,
        }),
      ),
    ),
  );

  api.post('shop/exchange', ({ member, fields }) => shop.exchange(fields.int('id'), member()));
}
