/** What an empty search field says while there is no hot keyword to offer. */
export const SEARCH_INSTRUCTION = '搜索直播间名称或主播名称';
