// Adds a tag to those of a live room.
import { ask } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { ToastUtil } from '../../utils/toast_util';
import { InputDialog } from './input_dialog';

interface Props {
  /** The room. */
  id: string;
  tags: readonly string[];
  refreshTags: (tag: string) => void;
}

/** Stands between the tags where they are stored. */
const SEPARATOR = ',';

export function AddTagsDialog({ id, tags, refreshTags }: Props) {
  async function doAddTags(tag: string): Promise<boolean> {
    const fault = !tag ? '标签不能为空' : tag.includes(SEPARATOR) ? '标签不能包含逗号' : '';
    if (fault) {
      ToastUtil.show(fault);
      return false;
    }
    const outcome = await ask.put(ServiceUrl.DO_ROOM_TAGS, {
      id,
      tags: [...tags, tag].join(SEPARATOR),
    });
    ToastUtil.show(outcome.ok ? '添加标签成功~' : outcome.message);
    if (outcome.ok) refreshTags(tag);
    return outcome.ok;
  }

  return (
    <InputDialog title="添加标签" hint={`添加标签(${tags.length}/10)`} maxLength={10} save={doAddTags}>
      <p className="-mt-4 w-full text-12 text-slate">
        直播标签帮助粉丝更快了解该场直播内容相关内容。
        <br />
        1.每一标签不超过10个字
        <br />
        2.最多可设置10个标签
      </p>
    </InputDialog>
  );
}
