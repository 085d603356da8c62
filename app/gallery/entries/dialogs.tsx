import { VerisonInfo } from '../../model/config';
import { FunctionUtil, showSheet } from '../../routers/page_stack';
import { ToastUtil } from '../../utils/toast_util';
import { AddTagsDialog } from '../../widget/dialogs/add_tags_dialog';
import { ListDialogWidget } from '../../widget/dialogs/list_dialog_widget';
import { ModifyValueDialog } from '../../widget/dialogs/modify_value_dialog';
import { ShowConfirmDialog } from '../../widget/dialogs/show_confirm_dialog';
import { UpdateDialog } from '../../widget/dialogs/update_dialog';
import type { Exhibit } from '../exhibit';
import { opener } from '../opener';

const tell = (value: unknown) => ToastUtil.show(`Called back with ${value}`);
const ACTIONS = ['私信', '加入黑名单', '举报'];

export default {
  title: 'Dialogs and sheets',
  states: {
    Confirmation: opener(() =>
      FunctionUtil.popDialog(ShowConfirmDialog, {
        content: '确定要清空观看历史吗？',
        items: ['取消', '确认'],
        onTap: tell,
      }),
    ),
    Actions: opener(() => showSheet(ListDialogWidget, { list: ACTIONS, onItemClick: tell })),
    'Twelve actions, dark': opener(() =>
      showSheet(ListDialogWidget, {
        list: Array.from({ length: 12 }, (_, index) => `选项 ${index + 1}`),
        onItemClick: tell,
        isBlack: true,
      }),
    ),
    'One line of text': opener(() =>
      FunctionUtil.popDialog(ModifyValueDialog, { title: '群备注修改', hint: '周末足球群', value: tell }),
    ),
    'Room tag': opener(() =>
      FunctionUtil.popDialog(AddTagsDialog, {
        room: { tags: ['英超', '解说'], addTag: async (tag) => (tell(tag), true) },
      }),
    ),
    'New release': opener(() =>
      FunctionUtil.popDialog(UpdateDialog, {
        release: VerisonInfo.create({
          title: '2.0',
          content: [
            '比分更快',
            '弹幕更顺',
            '私信会说话了',
            ...Array.from({ length: 12 }, (_, index) => `修好了第 ${index + 1} 个小毛病`),
          ].join('\n'),
        }),
      }),
    ),
  },
} satisfies Exhibit;
