// Somebody who talks to the viewers: at a studio's desk, or into the own phone.
import { drawSprite, figures, type Sprite } from './canvas';
import { swing, type Scene } from './scene';

interface Looks {
  skin: string;
  hair: string;
  shirt: string;
  /**
   * Adds hair behind the shoulders, drawn first so that the rest of the bust covers it.
   */
  long: boolean;
}

/** Bust on a field of 300 × 340: by mouth (shut to wide open), then with eyes closed. */
function bust(looks: Looks, scale: number): Sprite[] {
  const { skin, hair, shirt, long } = looks;
  // Index 0 is a shut mouth, 1 and 2 are open ones and 3 has closed eyes. expression returns these
  // indexes, so the order matters. The -1 selects closed eyes and, not being above 0, the shut
  // lips as well.
  return [0, 4, 9, -1].map((mouth) => {
    const eyes =
      mouth < 0
        ? '<path d="M121 122q9 6 18 0M161 122q9 6 18 0" stroke="#2b211c" stroke-width="4" fill="none" stroke-linecap="round"/>'
        : '<circle cx="130" cy="121" r="6.5"/><circle cx="170" cy="121" r="6.5"/><circle cx="132" cy="119" r="2" fill="#fff"/><circle cx="172" cy="119" r="2" fill="#fff"/>';
    const lips =
      mouth > 0
        ? `<ellipse cx="150" cy="156" rx="13" ry="${mouth}" fill="#7c2b2b"/><ellipse cx="150" cy="${154 + mouth / 2}" rx="7" ry="${mouth / 3}" fill="#e57f7f"/>`
        : '<path d="M137 153q13 9 26 0" stroke="#8d3a35" stroke-width="4" fill="none" stroke-linecap="round"/>';
    return drawSprite(
      300,
      340,
      `${long ? `<path fill="${hair}" d="M84 120q-6 130 12 140h108q18-10 12-140 0-78-66-78t-66 78Z"/>` : ''}
      <path fill="${shirt}" d="M22 340q4-96 74-112l54 14 54-14q70 16 74 112Z"/>
      <path fill="${skin}" d="M126 178h48v44q-24 30-48 0Z"/><path fill="#0002" d="M126 184q24 22 48 0v14q-24 18-48 0Z"/>
      <path fill="#fff" fill-opacity=".9" d="M118 222l32 30-22 18-20-44ZM182 222l-32 30 22 18 20-44Z"/>
      <ellipse cx="150" cy="124" rx="54" ry="64" fill="${skin}"/><circle cx="96" cy="128" r="11" fill="${skin}"/><circle cx="204" cy="128" r="11" fill="${skin}"/>
      <path fill="${hair}" d="M92 118q-8-72 58-74t58 74q-10-34-36-40-40 12-64 4-12 12-16 36Z"/>
      <path d="M119 106q11-7 22-1M159 105q11-6 22 1" stroke="${hair}" stroke-width="5" fill="none" stroke-linecap="round"/>
      ${eyes}<path d="M150 128l-5 13h8" stroke="#0003" stroke-width="3" fill="none"/>
      <circle cx="112" cy="146" r="9" fill="#ff6f61" fill-opacity=".25"/><circle cx="188" cy="146" r="9" fill="#ff6f61" fill-opacity=".25"/>${lips}`,
      scale,
    );
  });
}

/** Talks, pauses now and then, and blinks. */
function expression(turn: number) {
  // Tested first, so a blink wins over talking and pausing. It takes the first 4.5% of every fifth
  // of the clip, from turn 0, 0.2, 0.4 and so on.
  if ((turn * 5) % 1 < 0.045) return 3;
  if (swing(turn, 3) > 0.8) return 0;
  // A sum of 0.5 gives 0.75 and so the shut mouth, 0.8 gives 1.2 and picture 1, 1.5 gives 2.25 and
  // picture 2. The cap keeps the result from reaching 3, the closed eyes.
  return Math.min(2, Math.floor(Math.abs(swing(turn, 37) + swing(turn, 23)) * 1.5));
}

export function studioScene(): Scene {
  const [width, height] = [960, 540];
  const pitch = (x: number) =>
    `<g transform="translate(${x} 76)"><rect width="236" height="150" rx="8" fill="#0c1a33" stroke="#4f7cff" stroke-width="3"/>
    <rect x="14" y="14" width="208" height="122" fill="#2c8a45"/><g fill="none" stroke="#fff" stroke-width="2"><path d="M118 14v122M14 45h30v60h-30M222 45h-30v60h30"/><circle cx="118" cy="75" r="22"/></g></g>`;
  // The pictures are rendered from SVG once, before the scene is returned. draw runs for every
  // frame and only copies their pixels.
  const background = drawSprite(
    width,
    height,
    `<defs><linearGradient id="w" x2="0" y2="1"><stop stop-color="#101c3c"/><stop offset="1" stop-color="#25408a"/></linearGradient>
    <radialGradient id="g"><stop stop-color="#6f97ff" stop-opacity=".55"/><stop offset="1" stop-color="#6f97ff" stop-opacity="0"/></radialGradient></defs>
    <path fill="url(#w)" d="M0 0h960v540H0Z"/><ellipse cx="480" cy="230" rx="420" ry="260" fill="url(#g)"/>
    <path stroke="#efb36e" stroke-width="5" d="M0 40h960M0 268h960"/>${pitch(46)}${pitch(678)}`,
  );
  const desk = drawSprite(
    width,
    150,
    `<path fill="#e9edf6" d="M120 26h720l60 24H60Z"/><path fill="#182a57" d="M60 50h840l-30 100H90Z"/><path fill="#efb36e" d="M60 50h840l-2 7H62Z"/>
    <circle cx="480" cy="100" r="30" fill="#fff"/><path d="M480 84l15 11-6 18h-18l-6-18Z" fill="#182a57"/>
    <path fill="#39414d" d="M640 34h12V8h-12Z"/><circle cx="646" cy="4" r="11" fill="#23272d"/>`,
  );
  const faces = bust({ skin: '#e9b48f', hair: '#2b211c', shirt: '#23345f', long: false }, 1.05);
  const dots = ['#e8433f', '#f4f6fa'].map((colour) =>
    drawSprite(12, 12, `<circle cx="6" cy="6" r="5" fill="${colour}"/>`),
  );
  const strip = drawSprite(
    250,
    38,
    `<rect width="250" height="38" rx="6" fill="#0d1626" fill-opacity=".85"/><circle cx="22" cy="19" r="7" fill="#ff3f51"/>${figures('20:00', 50, 10, 18, '#fff')}`,
  );
  return {
    width,
    height,
    draw(canvas, turn) {
      // Covers the whole frame, and with it what the canvas still holds of the frame before.
      canvas.show(background);
      // The boards behind the desk go through a move.
      for (let i = 0; i < 10; i++) {
        // With a swing from -1 to 1, x runs from 5 to 195. On the left board a dot, 12 wide, then
        // stays between 61 and 263, inside the green that goes from 60 to 268.
        const x = 100 + 95 * swing(turn, 1 + (i % 2), i * 0.13);
        const y = 60 + 46 * swing(turn, 2, i * 0.29);
        for (const left of [56, 688]) canvas.lay(dots[i % 2], left + x, 86 + y);
      }
      canvas.lay(faces[expression(turn)], 322 + 7 * swing(turn, 2), 88 + 5 * swing(turn, 5));
      // Comes after the face to hide its cut lower edge: the bust is 340 × 1.05 = 357 high and
      // ends near 445, while the desk's top begins at 390 + 26 = 416.
      canvas.lay(desk, 0, 390);
      canvas.lay(strip, 28, 24);
    },
  };
}

export function phoneScene(): Scene {
  const [width, height] = [720, 1280];
  // The wire and its lamps follow the same sine, the lamps 10 pixels lower. Their 14 points are 55
  // apart, from 5 to the right edge at 720.
  const background = drawSprite(
    width,
    height,
    `<defs><linearGradient id="w" x2="1" y2="1"><stop stop-color="#3a2450"/><stop offset=".5" stop-color="#7a3d5e"/><stop offset="1" stop-color="#e08a5b"/></linearGradient></defs>
    <path fill="url(#w)" d="M0 0h720v1280H0Z"/><path fill="#2a1a3a" fill-opacity=".55" d="M0 980h720v300H0Z"/>
    <g fill="#ffd9a0">${Array.from({ length: 14 }, (_, i) => `<circle cx="${i * 55 + 5}" cy="${150 + 34 * Math.sin(i * 0.9)}" r="9"/>`).join('')}</g>
    <path d="M0 140${Array.from({ length: 14 }, (_, i) => `L${i * 55 + 5} ${140 + 34 * Math.sin(i * 0.9)}`).join('')}" stroke="#2a1a3a" stroke-width="3" fill="none"/>
    <g transform="translate(70 270)"><rect width="190" height="230" rx="10" fill="#f6ead9"/><path fill="#e8433f" d="M52 60h86l26 34-24 16v80H50v-80L26 94Z"/>${figures('10', 78, 108, 34, '#fff')}</g>
    <g transform="translate(480 300)"><path fill="#f3c96b" d="M40 20h90q0 90-45 100-45-10-45-100Z"/><path fill="none" stroke="#f3c96b" stroke-width="12" d="M42 36H14q0 50 36 56M128 36h28q0 50-36 56"/><path fill="#d9a53f" d="M74 116h22v40H74ZM48 156h74v20H48Z"/><rect x="-10" y="176" width="190" height="14" fill="#5a3550"/></g>`,
  );
  const faces = bust({ skin: '#f2c3a2', hair: '#4a2c2a', shirt: '#efb36e', long: true }, 2.5);
  const heart = drawSprite(
    44,
    40,
    '<path fill="#ff4d6a" fill-opacity=".85" d="M22 38Q2 22 2 12 2 2 12 2q7 0 10 7 3-7 10-7 10 0 10 10 0 10-20 26Z"/>',
  );
  return {
    width,
    height,
    draw(canvas, turn) {
      canvas.show(background);
      // The bust is 750 × 850 at this scale, wider than the frame, so -15 centres it. Its cut
      // lower edge stays out of sight: even 9 pixels higher, 431 + 850 = 1281 is still below the
      // frame's 1280.
      canvas.lay(faces[expression(turn)], -15 + 12 * swing(turn, 2), 440 + 9 * swing(turn, 4));
      for (let i = 0; i < 5; i++) {
        // The five hearts are a fifth of the climb apart, and each goes up four times a clip, from
        // 1000 to 100. As 4 is a whole number, turn 1 gives the same rise as turn 0, so the clip
        // can repeat without a jump.
        const rise = (turn * 4 + i / 5) % 1;
        canvas.lay(heart, 600 + 30 * swing(rise, 1, i * 0.2), 1000 - rise * 900);
      }
    },
  };
}
