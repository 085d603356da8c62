// Asks an anchor for another tag of the live room.
import { observer } from 'mobx-react-lite';
import { ToastUtil } from '../../utils/toast_util';
import { InputDialog } from './input_dialog';

interface Props {
  room: {
    readonly tags: readonly string[];
    /** False when the tag wasn't stored; the user is then told why. */
    addTag: (tag: string) => Promise<boolean>;
  };
}

/** Stands between the tags where they are stored. */
export const TAG_SEPARATOR = ',';

export const AddTagsDialog = observer(function AddTagsDialog({ room }: Props) {
  async function doAddTags(tag: string): Promise<boolean> {
    const fault = !tag ? '标签不能为空' : tag.includes(TAG_SEPARATOR) ? '标签不能包含逗号' : '';
    if (fault) {
      ToastUtil.show(fault);
      return false;
    }
    return room.addTag(tag);
  }

  return (
    <InputDialog title="添加标签" hint={`添加标签(${room.tags.length}/10)`} maxLength={10} save={doAddTags}>
      <p className="-mt-4 w-full text-12 text-slate">
        直播标签帮助粉丝更快了解该场直播内容相关内容。
        <br />
        1.每一标签不超过10个字
        <br />
        2.最多可设置10个标签
      </p>
    </InputDialog>
  );
});
