// Checks of what users type.

export const CheckUtil = {
  /** Only numbers of the mainland (area 86) are checked. */
  isPhoneLegal(phone: string, area: string | number): boolean {
    return String(area) !== '86' || /^1([345689]\d|7[0-8])\d{8}$/.test(phone);
  },
};
