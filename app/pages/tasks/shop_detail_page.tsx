// A ware of the shop: what it is, what it costs, and the exchange.
import { makeAutoObservable, observable, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Constant } from '../../constant/constant';
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import { type Shop, SilverRecord } from '../../model/shop';
import { settings } from '../../platform/settings';
import { usePage } from '../../routers/page_context';
import { CustomRoute, type PageEntry, pageStack } from '../../routers/page_stack';
import { MyTaskPage, WebviewPage } from '../../routers/pages';
import { Ledger } from '../../utils/ledger';
import { recentRecords } from '../../utils/recent_records';
import { ToastUtil } from '../../utils/toast_util';
import { UserInfoUtil } from '../../utils/user_info_util';
import { BigButton } from '../../widget/buttons/big_button';
import { RoundBackButton } from '../../widget/buttons/round_back_button';
import { askFirst } from '../../widget/dialogs/show_confirm_dialog';
import { NetImage } from '../../widget/pictures/net_image';
import { HtmlText } from '../../widget/texts/html_text';
import { Silver } from '../../widget/texts/silver';

interface Props {
  shop: Shop;
  /** The shop has changed. */
  onExchange: () => void;
}

/** Exchanges under way, by user and ware: who leaves the page and comes back finds theirs still running. */
const underWay = observable.set<string>();

/** Its records promise to name the price, not the ware. */
const entryOf = ({ id, delta, addTime }: SilverRecord) => ({ id, mark: String(delta), time: addTime });
const ledger = new Ledger('exchanges', (since) =>
  recentRecords(since, ServiceUrl.GET_DETAIL_LIST, SilverRecord, entryOf, {
    type: 'silverDetail',
    userId: signedIn.id,
  }),
);

export class ShopDetailPageState {
  readonly #page: PageEntry;
  readonly #props: Props;

  constructor(page: PageEntry, props: Props) {
    this.#page = page;
    this.#props = props;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  get isExchanging(): boolean {
    return underWay.has(this.key);
  }

  private get key(): string {
    return `${signedIn.id} ${this.#props.shop.id}`;
  }

  get offer(): 'taken' | 'tooDear' | 'ready' {
    const { exchange, silver } = this.#props.shop;
    if (exchange === false) return 'taken';
    return (signedIn.user?.silver ?? 0) < silver ? 'tooDear' : 'ready';
  }

  tap(): void {
    if (this.isExchanging || this.offer === 'taken') return;
    if (this.offer === 'tooDear') pageStack.push(CustomRoute(MyTaskPage, {}));
    else askFirst(`您确认兑换该商品至绑定账号${signedIn.user?.phone ?? ''}?`, () => void this.doExchange());
  }

  private async doExchange(): Promise<void> {
    if (this.isExchanging) return;
    const { key } = this;
    underWay.add(key);
    const { id, silver } = this.#props.shop;
    const owner = signedIn.id;
    const before = signedIn.user;
    const done = await ask.post(ServiceUrl.DO_SHOP_EXCHANGE, { id }, (): unknown => true, {
      ifLost: ledger.payment(String(id), String(-silver)),
    });
    runInAction(() => underWay.delete(key));
    if (done.ok && !done.isEarlier) UserInfoUtil.spend(owner, 'silver', silver, before);
    else {
      UserInfoUtil.awaitBooking();
      void UserInfoUtil.refreshUser();
    }
    if (signedIn.id !== owner) return;
    this.#props.onExchange();
    if (done.ok) {
      ToastUtil.show(done.isEarlier ? '上次的兑换已成功' : '兑换成功');
      this.#page.close();
    } else ToastUtil.show(done.isLost ? '暂未确认兑换结果，请先查看明细' : done.message);
  }
}

export const ShopDetailPage = observer(function ShopDetailPage(props: Props) {
  const page = usePage();
  const [state] = useState(() => new ShopDetailPageState(page, props));
  const { cover, silver, limit, title, body } = props.shop;
  return (
    <div className="relative flex h-full flex-col bg-white text-ink">
      <div className="no-scrollbar min-h-0 grow overflow-y-auto">
        <div className="pt-safe">
          <NetImage src={cover} fallback="cover.jpg" className="h-230 w-full" />
        </div>
        <div className="border-b-8 border-paper px-16 py-14">
          <p className="flex items-center justify-between gap-12 text-12 text-mist">
            <b className="flex items-center gap-6 text-22 font-bold text-[#e0782f] tabular-nums">
              <Silver className="size-18" />
              {silver}
            </b>
            每人每月限兑{limit}份
          </p>
          <h1 className="mt-6 text-16 font-semibold wrap-anywhere">{title}</h1>
        </div>
        {body !== '' && (
          <section className="px-16 pt-16">
            <h2 className="mb-8 text-15 font-semibold">产品详情</h2>
            <HtmlText
              html={body}
              className="text-13 leading-22 text-slate"
              onLink={(url) => pageStack.push(CustomRoute(WebviewPage, { url, title: '' }))}
            />
          </section>
        )}
        <section className="px-16 pt-16 pb-24">
          <h2 className="mb-8 text-15 font-semibold">重要声明</h2>
          <ol className="text-12 leading-20 text-mist">
            {rules(Constant.check_str1).map((rule) => (
              <li key={rule} className="long-text">
                {rule}
              </li>
            ))}
          </ol>
        </section>
      </div>
      <div className="absolute top-(--safe-top) left-8 mt-8">
        <RoundBackButton />
      </div>
      <footer className="shrink-0 border-t-[0.5px] border-line px-16 py-8">
        <div className="pb-safe">
          <BigButton
            size="h-44 w-full text-16"
            isEnabled={state.offer !== 'taken' && !state.isExchanging}
            onTap={state.tap}
          >
            {
              {
                taken: '已兑换',
                tooDear: `${Constant.check_str1}不足，完成任务领${Constant.check_str1}>`,
                ready: '立即兑换',
              }[state.offer]
            }
          </BigButton>
        </div>
      </footer>
    </div>
  );
});

const rules = (unit: string) => [
  '1.商品以收到实物为准，图片仅为参考；',
  `2.商品每月不定期更新，每个账号每月可按规定兑换商品，若发现规则外多账号使用相同手机号兑换商品，则自动取消订单，扣除的${unit}数量不返还。`,
  `3.商品一经兑换，一律不退还${unit}。请兑换前仔细参考使用规则和相关说明。`,
  '4.兑换虚拟商品，默认该账号下绑定的手机号为联系方式，注意保持该联系方式的畅通。',
  `5.若存在恶意刷分等作弊行为，本平台有权扣除所有${unit}。`,
  `6.通过非法行为得到的${unit}，本平台有权扣除所有${unit}。`,
  '7.凡事以不正当手段（包括但不限于作弊、扰乱系统、实施网络攻击等）进行兑换，平台有权阻止该兑换行为。',
  `8.活动最终解释权归${settings.appName}所有。`,
];
