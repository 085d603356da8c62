// An entry of the built-in emoji table.
import { int, record, text, type RecordOf } from './codec';

/** An emoji: its "[name]" in texts and its picture. */
export const Emoji = record('Emoji', {
  id: int,
  phrase: text,
  url: text,
});
export type Emoji = RecordOf<typeof Emoji>;
