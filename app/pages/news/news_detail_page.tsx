// An article with its comments.
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { type RefObject, useRef, useState } from 'react';
import { Constant } from '../../constant/constant';
import type { News } from '../../model/news';
import { usePageState } from '../../routers/page_context';
import { CustomRoute, CustomScaleRoute, pageStack, showSheet } from '../../routers/page_stack';
import { PreviewImagesWidget, ReportVerticalWidget, ShareWidget, WebviewPage } from '../../routers/pages';
import { FollowUtil } from '../../utils/follow_util';
import '../../utils/html';
import { openAnchor } from '../../utils/open_anchor';
import { ownPicture } from '../../utils/pictures';
import { TitleBar } from '../../widget/bars/title_bar';
import { FollowText } from '../../widget/buttons/follow_text';
import { IconButton } from '../../widget/buttons/icon_button';
import { LoadedView } from '../../widget/lists/loaded_view';
import { useRetry } from '../../widget/lists/use_retry';
import { FaceImage } from '../../widget/pictures/face_image';
import { AboutTime } from '../../widget/texts/about_time';
import { HtmlText, loadSanitiser } from '../../widget/texts/html_text';
import { CommentsView } from '../comments/comments_view';
import { articleTopic } from '../comments/topic';
import { SilverRing } from '../tasks/silver_ring';
import { likes } from './articles';
import { NewsDetailPageState } from './news_detail_page_state';
import { NewsItem } from './news_item';

// Fetched with the page, so that the text is there with it. Where that fails, the text asks again.
loadSanitiser().catch(() => {});

const DISCLAIMER =
  '特别声明：以上文章内容仅代表作者本人观点，不代表平台方观点或立场。如有关于作品内容、版权问题请联系我们进行处理。';

export function NewsDetailPage({ news: known }: { news: News }) {
  const body = useRef<HTMLDivElement>(null);
  const state = usePageState((page) => new NewsDetailPageState(page, known, () => partSeen(body.current)));
  useRetry(state.fillGaps);
  const { news, reward } = state;
  const [topic] = useState(() => articleTopic(news));
  const report = () =>
    showSheet(ReportVerticalWidget, { type: 'news', selectId: news.id, anchorId: news.id, isBlack: false });
  return (
    <div className="flex h-full flex-col bg-paper">
      <TitleBar
        title="资讯详情"
        className="z-1 bg-white shadow-[0_1px_4px_rgb(0_0_0/8%)]"
        action={<IconButton icon="NEWS/icon_more2" label="举报" size="size-28" onClick={report} />}
      />
      <div className="relative min-h-0 grow" onScrollCapture={state.swipe} onTouchMove={state.swipe}>
        <CommentsView
          topic={topic}
          header={<Article state={state} body={body} />}
          title={<CommentsTitle news={news} />}
          empty={<p className="text-center text-12 text-[#9e9e9e]">没有更多的内容了～</p>}
          idle={<Marks news={news} />}
        />
        <SilverRing
          reward={reward}
          className="absolute right-30 bottom-[calc(100px+var(--safe-bottom))] z-1"
        />
      </div>
    </div>
  );
}

/** How much of the article has been in sight at this point, as a part of 1. */
function partSeen(body: HTMLElement | null): number {
  const scroller = body?.closest('[tabindex]');
  if (!body || !scroller) return 0;
  const length = scroller.scrollTop + body.getBoundingClientRect().bottom;
  return (scroller.scrollTop + window.innerHeight) / length;
}

interface ArticleProps {
  state: NewsDetailPageState;
  /** Gets the text's own box. */
  body: RefObject<HTMLDivElement | null>;
}

const Article = observer(function Article({ state, body }: ArticleProps) {
  const { news, author, answer } = state;
  const { uid, title, author: name, aface, addTime, content, tags, isFollow } = news;
  return (
    <>
      <article className="mt-10 bg-white px-12 pt-16 pb-12">
        <h2 className="selectable text-16 leading-24 font-semibold">{title}</h2>
        <div className="mt-12 flex items-center gap-8">
          <button className="pressable shrink-0" aria-label={`${name}的主页`} onClick={() => openAnchor(uid)}>
            <FaceImage src={aface} className="size-32 rounded-full" />
          </button>
          <div className="min-w-0 grow">
            <p className="truncate text-14">{name}</p>
            <p className="text-10 text-mist">
              <AboutTime time={addTime} />
            </p>
          </div>
          <button
            className="pressable"
            aria-pressed={isFollow}
            onClick={() => void FollowUtil.doFollowOrDelete(author)}
          >
            <FollowText isFollow={isFollow} width={62} height={32} />
          </button>
        </div>
        <div ref={body} className="min-h-100">
          {content ? (
            <HtmlText
              html={content.replaceAll('[domain]', Constant.pictureUrl)}
              className={clsx(
                'selectable text-14 leading-24 text-ink',
                '[&_:is(p,figure,table,ul,ol,blockquote,h3)]:mt-18 [&>:first-child]:mt-18',
                '[&_figcaption]:mt-4 [&_figcaption]:text-center [&_figcaption]:text-12 [&_figcaption]:text-mist',
              )}
              onLink={(url) => pageStack.push(CustomRoute(WebviewPage, { url, title: '' }))}
              onPicture={(picture) =>
                pageStack.push(CustomScaleRoute(PreviewImagesWidget, { images: [picture] }))
              }
            />
          ) : (
            <LoadedView of={answer}>{() => null}</LoadedView>
          )}
        </div>
        <p className="mt-18 text-12 whitespace-pre-wrap text-slate">标签：{tags.replaceAll(';', '  ')}</p>
        <p className="mt-12 rounded-4 bg-paper p-8 text-10 leading-16 text-mist">{DISCLAIMER}</p>
      </article>
      <Recommended state={state} />
    </>
  );
});

const Recommended = observer(function Recommended({ state }: { state: NewsDetailPageState }) {
  return (
    <section className="mt-10 bg-white">
      <h2 className="flex h-44 items-center gap-6 px-12 text-14 font-semibold">
        <img src={ownPicture('video_message/icon_recommend')} alt="" className="size-20" />
        为您推荐
      </h2>
      <LoadedView of={state.recommended}>
        {(recommended) => recommended.map((each) => <NewsItem key={each.id} news={each} replaceRoute />)}
      </LoadedView>
    </section>
  );
});

const CommentsTitle = observer(function CommentsTitle({ news }: { news: News }) {
  return (
    <h2 className="mt-10 flex h-44 items-center gap-6 bg-white px-12 text-14 font-semibold">
      <img src={ownPicture('NEWS/icon_comment')} alt="" className="size-20" />
      文章评论 {news.comment}
    </h2>
  );
});

/** Beside the row to write in, while nobody writes. */
const Marks = observer(function Marks({ news }: { news: News }) {
  const { id, title, intro, cover, isGood, good, share } = news;
  const openShare = () =>
    showSheet(ShareWidget, {
      text: intro,
      title,
      url: `${Constant.webUrl}article/${id}`,
      cover,
      targetId: id,
      type: 'news',
      isBlack: false,
    });
  return (
    <div className="flex shrink-0 items-center gap-12 text-12 text-slate">
      <button
        type="button"
        className={clsx('pressable flex items-center gap-2', isGood && 'text-alert')}
        aria-label="点赞"
        aria-pressed={isGood}
        onClick={() => void likes.tap(news)}
      >
        <img
          src={ownPicture(isGood ? 'NEWS/icon_heart2_selected' : 'NEWS/icon_heart2')}
          alt=""
          className="size-26"
        />
        {good}
      </button>
      <button
        type="button"
        className="pressable flex items-center gap-2"
        aria-label="分享"
        onClick={openShare}
      >
        <img src={ownPicture('NEWS/icon_share')} alt="" className="size-26" />
        {share}
      </button>
    </div>
  );
});
