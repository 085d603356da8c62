// Asks whether a picture is to be taken now or is there already.
import type { Source } from '../../platform/picture_picker';
import { showSheet } from '../../routers/page_stack';
import { ListDialogWidget } from '../../widget/dialogs/list_dialog_widget';

export function chooseSource(onChoose: (source: Source) => void): void {
  showSheet(ListDialogWidget, {
    list: ['拍摄', '相册'],
    onItemClick: (index) => onChoose(index === 0 ? 'camera' : 'gallery'),
  });
}
