// The shop in which one spends silver.
import { makeAutoObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { Constant } from '../../constant/constant';
import { Lifetime } from '../../eventbus/lifetime';
import { ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { Shop } from '../../model/shop';
import { usePageState } from '../../routers/page_context';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { MyTaskPage } from '../../routers/pages';
import { Loaded } from '../../utils/loaded';
import { ownPicture } from '../../utils/pictures';
import { UserInfoUtil } from '../../utils/user_info_util';
import { EmptyWidget } from '../../widget/lists/empty_widget';
import { LoadedScroll } from '../../widget/lists/loaded_scroll';
import { NetImage } from '../../widget/pictures/net_image';
import { Silver } from '../../widget/texts/silver';
import { ShopDetailPage } from './pages';
import { SilverHead } from './silver_head';

class ShopListPageState {
  readonly shop = new Loaded(() => ask.get(ServiceUrl.GET_SHOP_LIST, {}, rowsOf(Shop)));
  /** How they are sorted by price: 0 is the shop's own order. */
  order: -1 | 0 | 1 = 0;
  readonly #life = new Lifetime();

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get items(): Shop[] {
    const { value } = this.shop;
    return value?.toSorted((a, b) => this.order * (a.silver - b.silver)) ?? [];
  }

  initState(): void {
    void this.shop.load();
    void UserInfoUtil.refreshUser();
    this.#life.add(signedIn.onChange(() => void this.shop.loadAnother()));
  }

  dispose(): void {
    this.#life.end();
  }

  /** The cheapest first, then the dearest. */
  sort(): void {
    this.order = this.order === 1 ? -1 : 1;
  }

  open(shop: Shop): void {
    pageStack.push(CustomRoute(ShopDetailPage, { shop, onExchange: this.shop.load }));
  }
}

export const ShopListPage = observer(function ShopListPage() {
  const state = usePageState(() => new ShopListPageState());
  return (
    <div
      className="flex h-full flex-col bg-white bg-[length:100%_165px] bg-no-repeat"
      style={{
        backgroundImage: `url(${ownPicture('task/BG_market')}), linear-gradient(var(--color-gold) 0 0)`,
      }}
    >
      <SilverHead>
        <button
          className="pressable relative flex h-26 w-84 after:absolute after:-inset-10 shrink-0 items-center justify-center gap-4 text-12 text-bronze"
          style={{ background: `url(${ownPicture('task/make_point_bg')}) center / 100% 100%` }}
          onClick={() => pageStack.push(CustomRoute(MyTaskPage, {}))}
        >
          <Silver className="size-14" />赚{Constant.check_str1}&gt;
        </button>
      </SilverHead>
      <div className="min-h-0 grow overflow-hidden rounded-t-16 bg-white">
        <div className="flex h-52 items-center gap-6 pl-16">
          <img src={ownPicture('task/icon_present3')} alt="" className="size-20" />
          <h2 className="grow text-16 font-semibold">福利兑换</h2>
          <button className="pressable flex h-full items-center gap-4 px-16 text-13" onClick={state.sort}>
            {Constant.check ? '积分' : '价格'}
            <img
              src={ownPicture('task/icon_order')}
              alt={{ [-1]: '从高到低', 0: '', 1: '从低到高' }[state.order]}
              className={`size-14 ${state.order === -1 ? 'rotate-180' : ''}`}
            />
          </button>
        </div>
        <div className="h-[calc(100%-52px)]">
          <LoadedScroll loaded={state.shop} className="pb-safe" empty={<EmptyWidget />}>
            {() => state.items.length > 0 && <Grid state={state} />}
          </LoadedScroll>
        </div>
      </div>
    </div>
  );
});

const Grid = observer(function Grid({ state }: { state: ShopListPageState }) {
  return (
    <div className="grid grid-cols-2 gap-12 px-16 pb-16">
      {state.items.map((item) => (
        <button
          key={item.id}
          className="pressable flex min-w-0 flex-col overflow-hidden rounded-8 text-left shadow-[0_2px_10px_rgb(0_0_0/8%)]"
          onClick={() => state.open(item)}
        >
          <NetImage src={item.cover} fallback="cover.jpg" className="h-114 w-full" />
          <span className="line-clamp-1 px-10 pt-8 text-14 font-semibold wrap-anywhere">{item.title}</span>
          <span className="flex items-center gap-4 px-10 pt-4 pb-10 text-13 text-[#e0782f] tabular-nums">
            <Silver className="size-14" />
            {item.silver}
          </span>
        </button>
      ))}
    </div>
  );
});
