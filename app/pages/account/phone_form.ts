// A phone number with its dial code, typed or pasted.
import { makeAutoObservable } from 'mobx';
import { hideKeyboard } from '../../platform/keyboard';
import { CustomRoute, pageStack } from '../../routers/page_stack';
import type { Phone } from './account_requests';
import { CountryPage } from './pages';
import { CheckUtil } from '../../utils/check_util';
import { ToastUtil } from '../../utils/toast_util';
import { splitNumber } from './country/countries';

export class PhoneForm {
  phone: string;
  area: string;
  isRefused = false;

  constructor({ phone, area }: Phone = { phone: '', area: '86' }) {
    this.phone = phone;
    this.area = area;
    makeAutoObservable(this, {}, { autoBind: true });
  }

  type(text: string): void {
    const international = /\+[\d\s()-]{7,}/.exec(text);
    const pasted = international && splitNumber(international[0]);
    if (pasted) this.area = pasted.code;
    this.phone = pasted ? pasted.rest : text.replace(/\D/g, '');
  }

  clear(): void {
    this.phone = '';
  }

  chooseArea(): void {
    pageStack.push(CustomRoute(CountryPage, { onChoose: this.setArea }));
  }

  private setArea(code: string): void {
    this.area = code;
  }

  /** Whether the number can be used; if not, the user is told why. */
  check(): boolean {
    hideKeyboard();
    this.isRefused = !CheckUtil.isPhoneLegal(this.phone, this.area);
    if (this.isRefused) ToastUtil.show(this.phone ? '手机号格式不正确' : '请输入手机号');
    return !this.isRefused;
  }
}
