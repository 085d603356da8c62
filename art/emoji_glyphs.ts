// The coloured glyphs that emoji, gifts and mascots are made from, each on a 32-unit square.
import fluent from '@iconify-json/fluent-emoji/icons.json' with { type: 'json' };

const bodies: Record<string, { body: string } | undefined> = fluent.icons;

/** The shapes of a glyph. Its ids begin with its name, so that several fit into one SVG. */
export function glyph(name: string): string {
  const body = bodies[name]?.body;
  if (!body) throw new Error(`No glyph is named ${name}`);
  return body.replace(/(id="|url\(#|href="#)/g, `$1${name}-`);
}

/** A glyph placed into a larger drawing. */
export function placedGlyph(name: string, x: number, y: number, size: number): string {
  return `<svg x="${x}" y="${y}" width="${size}" height="${size}" viewBox="0 0 32 32">${glyph(name)}</svg>`;
}
