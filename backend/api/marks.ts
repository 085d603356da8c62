// What members set and take back with the same request: likes and collections.
import { Refusal, type Call } from '../api';

export function find<T extends { id: string }>(list: T[], id: string): T {
  const found = list.find((each) => each.id === id);
  if (!found) throw new Refusal('内容不存在或已删除');
  return found;
}

/** "1" when it is on afterwards, "-1" when off. */
export function toggle(marks: Set<string>, { member }: Call): string {
  const { id } = member();
  if (marks.delete(id)) return '-1';
  marks.add(id);
  return '1';
}
