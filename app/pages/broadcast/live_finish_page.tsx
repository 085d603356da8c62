// What came of a broadcast that has just ended.
import { clsx } from 'clsx';
import { when } from 'mobx';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Lifetime } from '../../eventbus/lifetime';
import { type Answer, askUrgently, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { signedIn } from '../../http/signed_in';
import type { AnchorEntity } from '../../model/anchor_entity';
import { LiveRecord } from '../../model/broadcast';
import { RewardRank } from '../../model/reward';
import { growingPause } from '../../platform/growing_pause';
import { usePage, usePageState } from '../../routers/page_context';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import { AnchorInfoEditPage } from '../../routers/pages';
import { DateUtil } from '../../utils/date_util';
import { Loaded } from '../../utils/loaded';
import { ownPicture } from '../../utils/pictures';
import { SubStringUtil } from '../../utils/sub_string_util';
import { IconButton } from '../../widget/buttons/icon_button';
import { LoadedView } from '../../widget/lists/loaded_view';
import { FaceImage } from '../../widget/pictures/face_image';
import { NetImage } from '../../widget/pictures/net_image';
import { Diamond } from '../../widget/texts/diamond';
import { openPersonCard } from '../people/open_person_card';

/** The backend has to add the broadcast up first. */
const RECORD_READY = 1000;
/** Some take longer. */
const FIRST_PAUSE = 2000;
const LONGEST_PAUSE = 30_000;
/** Of a broadcast that ended before anybody could see it. */
const UNSEEN = LiveRecord.create({});

export interface Finished {
  anchorEntity: AnchorEntity;
  wasOnAir: boolean;
  /** By the service's clock, in unix seconds. */
  startTime: number;
}

export class LiveFinishState {
  /** The newest record, if the backend has any. */
  readonly records = new Loaded(() => this.getLiveRecordList());
  /** Who gave most during that broadcast. */
  readonly ranking = new Loaded(() => this.getRewardRank());
  readonly #life = new Lifetime();
  readonly #broadcast: Finished;

  constructor(broadcast: Finished) {
    this.#broadcast = broadcast;
  }

  /** None while the newest is still that of the broadcast before. */
  get record(): LiveRecord | undefined {
    return this.records.value?.find(({ endTime }) => endTime >= this.#broadcast.startTime);
  }

  initState(): void {
    if (!this.#broadcast.wasOnAir) return;
    this.#life.after(RECORD_READY, () => this.look());
    this.#life.add(
      when(
        () => this.record !== undefined,
        () => void this.ranking.load(),
      ),
    );
  }

  dispose(): void {
    this.#life.end();
  }

  private look(looks = 0): void {
    if (this.record) return;
    void this.records.update();
    this.#life.after(growingPause(looks, FIRST_PAUSE, LONGEST_PAUSE), () => this.look(looks + 1));
  }

  private getLiveRecordList(): Promise<Answer<LiveRecord[]>> {
    const query = { roomId: signedIn.id, page: 1, num: 1 };
    return askUrgently.get(ServiceUrl.GET_LIVE_RECORD_LIST, query, rowsOf(LiveRecord));
  }

  private getRewardRank(): Promise<Answer<RewardRank[]>> {
    const { startTime, endTime } = this.record ?? UNSEEN;
    const query = { roomId: signedIn.id, startTime, endTime };
    return askUrgently.get(ServiceUrl.GET_ROOM_RANK_REWARD, query, rowsOf(RewardRank));
  }
}

export const LiveFinishPage = observer(function LiveFinishPage(props: Finished) {
  const { anchorEntity, wasOnAir } = props;
  const page = usePage();
  const { records, record, ranking } = usePageState(() => new LiveFinishState(props));
  const figures = wasOnAir ? record : UNSEEN;
  return (
    <div className="relative h-full overflow-hidden bg-paper">
      <NetImage src={anchorEntity.cover} fallback="cover.jpg" className="absolute inset-0 size-full" />
      <div className="no-scrollbar absolute inset-0 overflow-y-auto bg-white/60 px-16 pt-safe pb-safe backdrop-blur-[10px]">
        <div className="flex justify-end pt-12">
          <IconButton icon="mobile_Live/icon_delete3" label="关闭" size="size-28" onClick={page.close} />
        </div>
        <header className="flex items-center justify-between py-16">
          <div>
            <h1 className="text-18 font-semibold">直播已结束</h1>
            <p className="mt-4 text-12 tabular-nums">
              直播时长{record && `\u00a0\u00a0${DateUtil.durationTransform2(record.liveTime)}`}
            </p>
          </div>
          <button
            className="pressable h-30 rounded-4 bg-gold px-14 text-12 text-white"
            onClick={() => pageStack.push(CustomRoute(AnchorInfoEditPage, { anchorEntity }))}
          >
            主播中心
          </button>
        </header>
        <Card icon="mobile_Live/icon_livemessage" title="本场直播信息">
          {figures ? (
            <Figures record={figures} />
          ) : (
            <LoadedView of={records}>
              {() => <p className="py-24 text-center text-12 text-slate">数据统计中，稍后显示</p>}
            </LoadedView>
          )}
        </Card>
        <Card icon="mobile_Live/icon_present2" title="礼物TOP榜单">
          {record && (
            <LoadedView of={ranking}>{(rows) => rows.length > 0 && <Ranking rows={rows} />}</LoadedView>
          )}
        </Card>
      </div>
    </div>
  );
});

function Card({ icon, title, children }: { icon: string; title: string; children: ReactNode }) {
  return (
    <section className="mb-12 rounded-8 bg-white/90 px-12 pt-12 pb-12">
      <h2 className="flex items-center gap-6 text-14 font-semibold">
        <img src={ownPicture(icon)} alt="" className="size-18" />
        {title}
      </h2>
      {children}
    </section>
  );
}

function Figures({ record }: { record: LiveRecord }) {
  const figures = [
    { value: record.giftCount, label: '礼物总数' },
    { value: record.giftGold, label: '钻石数量', sign: <Diamond /> },
    { value: record.follow, label: '新增粉丝' },
    { value: record.uv, label: '观众总数' },
    { value: record.comment, label: '评论数量' },
    { value: record.payTotal, label: '付费人数' },
  ];
  return (
    <dl className="mt-12 grid grid-cols-3 gap-y-16 text-center">
      {figures.map(({ value, label, sign }) => (
        <div key={label} className="flex min-w-0 flex-col-reverse">
          <dt className="text-12 text-slate">{label}</dt>
          <dd className="flex items-center justify-center gap-3 text-[26px] leading-36 font-semibold tabular-nums">
            <span className="truncate">{SubStringUtil.formatSubString(value)}</span>
            {sign}
          </dd>
        </div>
      ))}
    </dl>
  );
}

const MEDALS = ['text-gold', 'text-[#9fb0c3]', 'text-[#c08350]'];

function Ranking({ rows }: { rows: readonly RewardRank[] }) {
  return (
    <ol className="no-scrollbar -mx-12 mt-8 flex h-90 items-center gap-8 overflow-x-auto px-12">
      {rows.map(({ userId, username, userFace }, index) => (
        <li key={userId} className="w-60 shrink-0">
          <button
            className="pressable flex w-full flex-col items-center gap-6"
            onClick={() => openPersonCard(userId)}
          >
            <span className="relative">
              <FaceImage src={userFace} className="size-45 rounded-full" />
              <b
                className={clsx(
                  'absolute -top-2 -left-8 rounded-4 bg-white px-3 text-10 leading-14 font-semibold',
                  MEDALS[index] ?? 'text-mist',
                )}
              >
                {String(index + 1).padStart(2, '0')}
              </b>
            </span>
            <span className="w-full truncate text-center text-11">{username}</span>
          </button>
        </li>
      ))}
    </ol>
  );
}
