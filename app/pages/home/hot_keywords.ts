// What the search offers before anything is typed.
import { ask, rowsOf } from '../../http/ask';
import { ServiceUrl } from '../../http/service_url';
import { Recommend } from '../../model/recommend';

/** What an empty search field says while there is no hot keyword to offer. */
export const SEARCH_INSTRUCTION = '搜索直播间名称或主播名称';

export function askHotKeywords() {
  return ask.get(ServiceUrl.GET_RECOMMEND_LIST, { type: 'search' }, rowsOf(Recommend));
}

export function titlesOf(keywords: Recommend[]): string[] {
  return keywords.flatMap(({ title }) => title || []);
}
