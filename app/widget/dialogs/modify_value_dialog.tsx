// Asks for one line of text and hands it back.
import { ToastUtil } from '../../utils/toast_util';
import { InputDialog } from './input_dialog';

interface Props {
  title: string;
  hint: string;
  action?: string;
  /** Gets the text without blanks around it. */
  value: (text: string) => void;
}

export function ModifyValueDialog({ value, ...texts }: Props) {
  function save(text: string) {
    if (!text) {
      ToastUtil.show('内容不能为空');
      return false;
    }
    value(text);
    return true;
  }
  return <InputDialog {...texts} save={save} />;
}
