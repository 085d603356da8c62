// For pages on which one writes: leaving asks first while something would be lost.
import { useEffect } from 'react';
import { useBack, usePage } from '../../routers/page_context';
import { askFirst } from './show_confirm_dialog';

export const LOSES_CHANGES = '关闭后当前修改将丢失，确认直接退出编辑？';

/** Back does the same as what it gives, which is for the bar's arrow. `loss` is the question, empty without need. */
export function useLeaving(loss: () => string): () => boolean {
  const page = usePage();
  function leave() {
    const question = loss();
    if (question) askFirst(question, page.close);
    else page.close();
    return true;
  }
  useBack(leave);
  useEffect(() => void (page.loss = loss), [page, loss]);
  return leave;
}
