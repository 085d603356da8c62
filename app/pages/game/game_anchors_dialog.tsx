// The anchors who stream a match: as small portraits in its row, and as the cards among which one chooses a room.
import type { Anchor } from '../../model/game_model';
import { usePage } from '../../routers/page_context';
import { ownPicture } from '../../utils/pictures';
import { StartPage } from '../../utils/start_live_room';
import { FaceImage } from '../../widget/pictures/face_image';

const ring = 'size-[0.4rem] rounded-full border-[0.5px] border-gold bg-white';

export function buildAnchor(face: string | null) {
  return <FaceImage src={face} className={ring} />;
}

/** The first two, and a sign that there may be more. */
export function buildAnchors(first: string | null, second: string | null) {
  return (
    <span className="flex w-[0.8rem] shrink-0 *:-mr-[0.2rem] *:shrink-0">
      {buildAnchor(first)}
      {buildAnchor(second)}
      <img src={ownPicture('common/icon_more2')} alt="" className={ring} />
    </span>
  );
}

export function AnchorsSheet({ anchors }: { anchors: readonly Anchor[] }) {
  const page = usePage();
  return (
    <section className="rounded-t-8 bg-white pb-safe" role="dialog" aria-label="关联直播间">
      <h2 className="flex h-[0.8rem] items-center gap-[0.12rem] px-[0.24rem] text-[0.28rem] font-semibold">
        <img src={ownPicture('common/icon_livemessage')} alt="" className="size-[0.4rem]" />
        关联直播间
      </h2>
      <div className="no-scrollbar flex gap-[0.16rem] overflow-x-auto px-[0.24rem] pb-[0.32rem]">
        {anchors.map((anchor) => (
          <button
            key={anchor.userId}
            className="pressable relative size-[2.4rem] shrink-0 overflow-hidden rounded-8 text-left text-white"
            onClick={() => anchor.userId && void StartPage.openRoom(anchor.userId, page)}
          >
            <FaceImage src={anchor.face} className="absolute inset-0 size-full" />
            <img
              src={ownPicture('home/animation_tab_live.gif')}
              alt="直播中"
              className="absolute top-0 left-0 h-[0.32rem] w-[0.87rem]"
            />
            <span className="absolute inset-x-0 bottom-0 bg-linear-to-b from-[#2d3043]/0 to-[#2e3144] px-[0.16rem] pt-[0.3rem] pb-[0.12rem]">
              <b className="line-clamp-2 text-[0.24rem] [overflow-wrap:anywhere]">{anchor.nickname}</b>
              <span className="flex items-center gap-[0.06rem] text-[0.2rem]">
                <img src={ownPicture('home/icon_user')} alt="" className="size-[0.16rem]" />
                {anchor.rank}
              </span>
            </span>
          </button>
        ))}
      </div>
    </section>
  );
}
