import { ReplyList } from '../../model/comment';
import { ToastUtil } from '../../utils/toast_util';
import { EmojiText } from '../../widget/texts/emoji_text';
import { HtmlText } from '../../widget/texts/html_text';
import type { Exhibit } from '../exhibit';

const reply = ReplyList.create({ username: '小王', atUsername: '球迷老李', atUserId: '8' });
const html = `<h3>比赛前瞻</h3><p>两队近五次交手，主队<b>三胜</b>。<a href="https://example.com/">数据来源</a></p>
<ul><li>主力前锋伤愈</li><li>客队轮换</li></ul><script>alert(1)</script>`;

export default {
  title: 'Texts with emoji, HTML',
  states: {
    Comment: () => (
      <p className="px-16 text-14">
        <EmojiText content="这球太漂亮了[笑][足球] 必须[点赞]！[没有这个]" imageSize={20} />
      </p>
    ),
    Answer: () => (
      <p className="px-16 text-14">
        <EmojiText content="同意[握手]" imageSize={20} reply={reply} />
      </p>
    ),
    'Answer under a comment': () => (
      <p className="px-16 text-12">
        <EmojiText content="同意[握手]" imageSize={15} reply={reply} namesAuthor />
      </p>
    ),
    HTML: () => <HtmlText html={html} className="px-16 text-14 [&_p]:my-8" />,
    'HTML whose links are taken': () => (
      <HtmlText html={html} className="px-16 text-14" onLink={(address) => ToastUtil.show(address)} />
    ),
  },
} satisfies Exhibit;
