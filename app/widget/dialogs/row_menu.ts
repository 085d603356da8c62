// The menu of a row that can be taken out of its list: one entry, and a question before it is done.
import { showSheet } from '../../routers/page_stack';
import { ListDialogWidget } from './list_dialog_widget';
import { askFirst } from './show_confirm_dialog';

export function openRowMenu(entry: string, question: string, act: () => void): void {
  showSheet(ListDialogWidget, { list: [entry], onItemClick: () => askFirst(question, act) });
}
