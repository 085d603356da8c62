// Asks for one line of text and hands it back.
import { ToastUtil } from '../../utils/toast_util';
import { InputDialog } from './input_dialog';

interface Props {
  title: string;
  hint: string;
  action?: string;
  /** Gets the text without blanks around it. False when it was refused; it then stays here. */
  value: (text: string) => void | Promise<boolean>;
}

export function ModifyValueDialog({ value, ...texts }: Props) {
  async function save(text: string) {
    if (!text) {
      ToastUtil.show('内容不能为空');
      return false;
    }
    return (await value(text)) ?? true;
  }
  return <InputDialog {...texts} save={save} />;
}
