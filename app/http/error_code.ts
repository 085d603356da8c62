// How the backend says why it refuses, and what its codes say to the user.
const MESSAGES: Readonly<Record<string, string>> = {
  '01001': '验证码有误！',
  '01002': '验证码失效！',
  '01003': '密码不一致！',
  '01004': '文件大小超出上限！',
  '01005': '密码错误！',
  '01006': '登录失败，账号不存在或者密码错误！',
  '01007': 'token过期！',
  '01008': '手机号已存在！',
  '01009': '手机号不存在！',
  '01010': '服务器忙，请重试！',
  '01011': '礼物不存在！',
  '01012': '当前有提现未处理或提现金额有误！',
  '01013': '警告，待查！',
  '01014': '参数错误！',
  '01015': '不是主播！',
  '01016': '没有禁言！',
  '01017': '原密码错误！',
};

export function getErrorMsg(code: string): string {
  return MESSAGES[code] ?? '';
}

/** What an answer has under that key; empty where there is none. */
export function textUnder(key: string, json: string): string {
  try {
    const body: unknown = JSON.parse(json);
    if (typeof body !== 'object' || body === null) return '';
    const value: unknown = Object.entries(body).find(([name]) => name === key)?.[1];
    return typeof value === 'string' ? value : '';
  } catch {
    return '';
  }
}
