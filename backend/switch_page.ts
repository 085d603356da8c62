// /switch: lists the switches, each with a form that triggers it.
import type { Fields } from './api';

export interface Switch {
  /**
   * Follows /switch/ in the address, and may have a slash of its own.
   */
  path: string;
  /** What it does, and its fields with examples, as the page shows them. */
  about: string;
  /**
   * A query string without its question mark. It fills the input, whose text is sent as it then
   * stands.
   */
  example: string;
  /**
   * May return a promise. What it gives is the answer, and nothing at all becomes `{ done: true
   * }`.
   */
  run: (fields: Fields) => unknown;
}

/**
 * `about` is put in as HTML, which the list of liberties needs for its line breaks. The script
 * keeps the form from leaving the page, sends a GET and shows the answer under it.
 */
export const switchPage = (list: readonly Switch[]) => `<!doctype html>
<html lang="en"><meta charset="utf-8"><title>Switches</title>
<style>
  body { font: 15px/1.5 system-ui, sans-serif; max-width: 52rem; margin: 2rem auto; padding: 0 1rem; color: #23272d }
  form { display: grid; grid-template-columns: 9rem 1fr 4rem; gap: .2rem .8rem; padding: .8rem 0; border-top: 1px solid #ddd }
  small { grid-column: 2 / 4; color: #666 } input { font: 13px monospace; padding: .3rem } output { grid-column: 2 / 4; font: 13px monospace }
</style>
<h1>Switches</h1>
<p>Each is a GET or POST of /switch/&lt;name&gt; with the fields below.</p>
${list
  .map(
    ({ path, about, example }) =>
      `<form data-path="${path}"><b>${path}</b><input value="${example}"><button>Go</button><small>${about}</small><output></output></form>`,
  )
  .join('\n')}
<script>
  addEventListener('submit', async (event) => {
    event.preventDefault();
    const form = event.target;
    const answer = await fetch('/switch/' + form.dataset.path + '?' + form.querySelector('input').value);
    form.querySelector('output').textContent = await answer.text();
  });
</script>
</html>`;
