// The configured types that stand as tabs over a list. Call it in an observer.
import { useState } from 'react';
import { RoomType } from '../../model/config';
import { SpUtil } from '../../platform/sp_util';

/**
 * As they were when the page was made, so that no tab moves away under the user. Only on a slow first launch they
 * come later.
 */
export function useTypes(key: 'newsType' | 'glVideoType'): RoomType[] {
  const [typesAtStart] = useState(() => SpUtil.getObjectList(key));
  return (typesAtStart ?? SpUtil.getObjectList(key) ?? []).map(RoomType.fromJson);
}
