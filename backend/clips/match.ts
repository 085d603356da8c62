// A match as a camera in the stand sees it: two teams pass a ball about, and the camera follows it.
import { Random } from '../world/random';
import { drawSprite, type Sprite } from './canvas';
import { swing, type Scene } from './scene';

interface Sport {
  ground: { width: number; height: number };
  /** Pixels a metre at the far and at the near edge. */
  scale: [far: number, near: number];
  /** Where the players of the home team stand, as shares of the ground; the others mirror them. */
  formation: [x: number, y: number][];
  /** How far players follow the ball, as a share of its distance. */
  pull: number;
  /**
   * Legs of the ball's way in one clip; each takes an equal share of the time.
   */
  passes: number;
  kits: [home: string, away: string];
  surface: (field: Field) => string;
  ball: string;
}

const WIDTH = 960;
const HEIGHT = 540;
/**
 * Rows of the picture on which the far and the near edge of the ground lie.
 */
const FAR = 176;
const NEAR = 520;
/**
 * Width of the whole drawn picture. The frame shows 960 of it, which leaves the camera 600 pixels
 * to move.
 */
const PANORAMA = 1560;

/** From metres on the ground to pixels of the panorama. */
class Field {
  constructor(readonly sport: Sport) {}

  /**
   * The middle of the ground, share 0.5, gives about 0.45, so it lies on row 331, a little closer
   * to the far edge. y must not be negative, as a fractional power of a negative number is NaN.
   */
  depth(y: number) {
    const share = y / this.sport.ground.height;
    return share ** 1.15;
  }
  scale(y: number) {
    const [far, near] = this.sport.scale;
    return far + (near - far) * this.depth(y);
  }
  /**
   * Counts x from the halfway line, which stays at 780 on every row while the scale grows towards
   * the viewer. Football's left corners therefore come to 202.5 at the far edge and to -33.75,
   * outside the picture, at the near one.
   */
  at(x: number, y: number): [number, number] {
    return [
      PANORAMA / 2 + (x - this.sport.ground.width / 2) * this.scale(y),
      FAR + (NEAR - FAR) * this.depth(y),
    ];
  }
  line(...points: [number, number][]) {
    return `M${points.map(([x, y]) => this.at(x, y).join(' ')).join('L')}`;
  }
  /**
   * The range is given in shares of a full turn, beginning at the right and going towards the near
   * edge. Each of the 33 points is projected by itself, so the circle is flattened as the ground
   * is.
   */
  circle(x: number, y: number, radius: number, from = 0, to = 1) {
    const steps = Array.from({ length: 33 }, (_, i) => (from + ((to - from) * i) / 32) * 2 * Math.PI);
    return this.line(
      ...steps.map((a): [number, number] => [x + radius * Math.cos(a), y + radius * Math.sin(a)]),
    );
  }
  box(left: number, top: number, right: number, bottom: number) {
    return `${this.line([left, top], [right, top], [right, bottom], [left, bottom])}Z`;
  }
}

const football: Sport = {
  ground: { width: 105, height: 68 },
  scale: [11, 15.5],
  formation: [
    [0.05, 0.5],
    [0.24, 0.16],
    [0.2, 0.38],
    [0.2, 0.62],
    [0.24, 0.85],
    [0.42, 0.28],
    [0.38, 0.52],
    [0.43, 0.76],
    [0.62, 0.2],
    [0.66, 0.5],
    [0.61, 0.8],
  ],
  pull: 0.38,
  passes: 10,
  kits: ['#e8433f', '#f4f6fa'],
  ball: '#fff',
  surface: (field) => {
    const stripes = Array.from({ length: 15 }, (_, i) =>
      i % 2 ? `<path fill="#3f9a45" d="${field.box(i * 7, 0, i * 7 + 7, 68)}"/>` : '',
    ).join('');
    const ends = [0, 1].map((end) => {
      // Measures from the end's own goal line, so that both ends can share the numbers below.
      const x = (metres: number) => (end ? 105 - metres : metres);
      // Arrays become text with commas, so the split yields four numbers: x and y of the far post,
      // then of the near one.
      const goal = `${field.at(x(0), 30.3)} ${field.at(x(0), 37.7)}`.split(/[ ,]/).map(Number);
      const post = `M${goal[0]} ${goal[1]}v-34L${goal[2]} ${goal[3] - 37}V${goal[3]}`;
      // Draws only the part of the circle outside the box: 11 + 9.15 × cos(0.147 × 2π) is about
      // 16.5, the box's edge. The right end takes the mirrored angles around 94.
      const arc = end ? field.circle(94, 34, 9.15, 0.353, 0.647) : field.circle(11, 34, 9.15, -0.147, 0.147);
      return (
        `<path d="${field.box(x(0), 13.8, x(16.5), 54.2)}${field.box(x(0), 24.8, x(5.5), 43.2)}${arc}"/>` +
        `<path stroke-width="4" d="${post}"/>`
      );
    });
    return `<path fill="#358b3d" d="M0 ${FAR - 14}H${PANORAMA}V${HEIGHT}H0Z"/>${stripes}
      <g fill="none" stroke="#fff" stroke-opacity=".85" stroke-width="2.2">
        <path d="${field.box(0, 0, 105, 68)}${field.line([52.5, 0], [52.5, 68])}${field.circle(52.5, 34, 9.15)}"/>${ends.join('')}
      </g>`;
  },
};

const basketball: Sport = {
  ground: { width: 28, height: 15 },
  scale: [36, 50],
  formation: [
    [0.2, 0.5],
    [0.3, 0.2],
    [0.33, 0.8],
    [0.5, 0.32],
    [0.55, 0.68],
  ],
  pull: 0.55,
  passes: 9,
  kits: ['#2f62d9', '#f2a12e'],
  ball: '#e8742a',
  surface: (field) => {
    const planks = Array.from({ length: 14 }, (_, i) =>
      i % 2 ? `<path fill="#cf9a5d" d="${field.box(i * 2, 0, i * 2 + 2, 15)}"/>` : '',
    ).join('');
    const ends = [0, 1].map((end) => {
      const x = (metres: number) => (end ? 28 - metres : metres);
      const [left, top] = field.at(x(1.2), 7.5);
      // Points from the end line into the court: 1 on the left, -1 on the right. The post stands
      // the other way, 40 pixels behind the basket.
      const away = end ? -1 : 1;
      const arc = end ? field.circle(26.4, 7.5, 6.75, 0.25, 0.75) : field.circle(1.6, 7.5, 6.75, -0.25, 0.25);
      return `<path fill="#b5463c" fill-opacity=".8" d="${field.box(x(0), 5, x(5.8), 10)}"/><path d="${arc}"/>
        <path stroke="#39414d" stroke-width="8" d="M${left - away * 40} ${top}v-150l${away * 36} -18"/>
        <path fill="#fff" fill-opacity=".55" d="M${left - away * 4} ${top - 205}l${away * 8} 14v62l${-away * 8} -14Z"/>
        <path stroke="#f0541e" stroke-width="4" d="M${left} ${top - 142}h${away * 24}"/>
        <path stroke-width="1.4" d="M${left + away * 2} ${top - 140}l${away * 5} 24h${away * 9}l${away * 6} -24"/>`;
    });
    return `<path fill="#7b4b2a" d="M0 ${FAR - 14}H${PANORAMA}V${HEIGHT}H0Z"/>
      <path fill="#d9a76b" d="${field.box(0, 0, 28, 15)}"/>${planks}
      <g fill="none" stroke="#fff" stroke-width="2.6">
        <path d="${field.box(0, 0, 28, 15)}${field.line([14, 0], [14, 15])}${field.circle(14, 7.5, 1.8)}"/>${ends.join('')}
      </g>`;
  },
};

function panorama(field: Field): Sprite {
  const random = new Random(11);
  const shirts = ['#e8433f', '#f4f6fa', '#2f62d9', '#efb36e', '#5b6472', '#8a3b46', '#c9d2df', '#1f2a3a'];
  let crowd = '';
  for (let row = 0; row < 11; row++) {
    const y = 20 + row * 11;
    for (let x = (row % 2) * 5; x < PANORAMA; x += 10) {
      if (random.chance(0.1)) continue;
      const shirt = random.pick(shirts);
      crowd += `<path fill="${shirt}" d="M${x} ${y + 9}q0 -6 4 -6t4 6Z"/><circle cx="${x + 4}" cy="${y}" r="2.6" fill="#d7a27f"/>`;
    }
  }
  // Thirteen boards of 120 fill the 1560 pixels. They are drawn after the surface, whose upper
  // edge at 162 they cover down to 164.
  const boards = Array.from({ length: 13 }, (_, i) => {
    const colour = ['#12305e', '#a52c33', '#17633f', '#c98a2b'][i % 4];
    const x = i * 120;
    return `<path fill="${colour}" d="M${x} 140h118v24h-118Z"/><path fill="#fff" fill-opacity=".8" d="M${x + 30} 149h34v6h-34ZM${x + 72} 149h16v6h-16Z"/>`;
  }).join('');
  return drawSprite(
    PANORAMA,
    HEIGHT,
    `<defs><linearGradient id="s" x2="0" y2="1"><stop stop-color="#0b1220" stop-opacity=".75"/><stop offset="1" stop-color="#0b1220" stop-opacity=".05"/></linearGradient>
      <radialGradient id="l" cx=".5" cy=".55" r=".75"><stop offset=".5" stop-opacity="0"/><stop offset="1" stop-opacity=".35"/></radialGradient></defs>
    <path fill="#2a3346" d="M0 0H${PANORAMA}V150H0Z"/>${crowd}<path fill="url(#s)" d="M0 0H${PANORAMA}V140H0Z"/>
    ${field.sport.surface(field)}${boards}<path fill="url(#l)" d="M0 0H${PANORAMA}V${HEIGHT}H0Z"/>`,
  );
}

const STRIDES = 6;
const DEPTHS = 4;

/** One figure in every step of its run, seen from both sides, from far and near. */
function runner(shirt: string, shorts: string, tall: number): Sprite[][] {
  // The result has eight rows of six steps: 0 to 3 face right, from far to near, and 4 to 7 face
  // left. matchScene relies on this when it adds DEPTHS for a player who runs left.
  return [1, -1].flatMap((facing) =>
    Array.from({ length: DEPTHS }, (_, depth) =>
      Array.from({ length: STRIDES }, (_, step) => {
        // The legs swing in opposite directions by 0, 6.9, 6.9, 0, -6.9 and -6.9, after which step
        // 0 follows on.
        const leg = 8 * Math.sin((step / STRIDES) * 2 * Math.PI);
        const limbs =
          `<path stroke="#d7a27f" stroke-width="4" d="M19 36L${19 + leg} 50M21 36L${21 - leg} 50"/>` +
          `<path stroke="#f7f7f7" stroke-width="4.4" d="M${19 + leg * 0.8} 47L${19 + leg} 54M${21 - leg * 0.8} 47L${21 - leg} 54"/>` +
          `<path stroke="#d7a27f" stroke-width="3.4" d="M15 19L${14 - leg * 0.7} 29M25 19L${26 + leg * 0.7} 29"/>`;
        const body =
          `<path fill="${shorts}" d="M14 29h12l1 10h-6l-1-4-1 4h-6Z"/>` +
          `<path fill="${shirt}" stroke="#0003" d="M13 16q7-3 14 0l2 7-3 1v7H14v-7l-3-1Z"/>` +
          `<circle cx="20.6" cy="9.5" r="5" fill="#d7a27f"/><path fill="#2b211c" d="M15.4 9.5a5.2 5.2 0 0 1 10-2q-4 1-6 0t-4 2Z"/>`;
        return drawSprite(
          40,
          58,
          `<ellipse cx="20" cy="54" rx="12" ry="3" fill="#000" fill-opacity=".3"/>
          <g stroke-linecap="round" fill="none" ${facing < 0 ? 'transform="translate(40) scale(-1 1)"' : ''}>${limbs}${body}</g>`,
          tall * (0.72 + 0.13 * depth),
        );
      }),
    ),
  );
}

interface Player {
  team: number;
  home: [number, number];
  /** How the player drifts about the own place. */
  drift: [number, number, number, number];
}

function matchScene(sport: Sport): Scene {
  const field = new Field(sport);
  const random = new Random(5);
  const { width, height } = sport.ground;
  const background = panorama(field);
  const tall = sport === basketball ? 2.1 : 0.95;
  const kits = [runner(sport.kits[0], '#fff', tall), runner(sport.kits[1], '#20293a', tall)];
  const players = [0, 1].flatMap((team) =>
    sport.formation.map(([x, y]): Player => ({
      team,
      home: [(team ? 1 - x : x) * width, y * height],
      drift: [random.int(1, 3), random.next(), random.int(2, 4), random.next()],
    })),
  );

  // The ball goes round the same players each time the clip runs.
  const chain = Array.from({ length: sport.passes }, () => random.int(0, players.length - 1));
  // The camera looks here and the players lean towards it. The ball's place is worked out from the
  // players, so this can't ask for the ball without going in a circle.
  const focus = (turn: number): [number, number] => [
    width * (0.5 + 0.3 * swing(turn, 1, 0.1) + 0.08 * swing(turn, 2)),
    height * (0.5 + 0.25 * swing(turn, 2, 0.3)),
  ];
  const place = ({ home, drift }: Player, turn: number): [number, number] => {
    const [x, y] = focus(turn);
    // Knows the keepers by their places, 5.25 and 99.75 metres along. Without the test of the
    // sport, basketball players at 0.2 × 28 = 5.6 would count too.
    const isKeeper = sport === football && (home[0] < 10 || home[0] > width - 10);
    const pull = isKeeper ? 0.05 : sport.pull;
    // With the focus at 52.5, a defender whose home is at 21 moves 0.38 × 31.5, about 12 metres,
    // to 33 before the drift is added. Across the ground the pull is half as strong.
    return [
      home[0] + (x - home[0]) * pull + width * 0.025 * swing(turn, drift[0], drift[1]),
      home[1] + (y - home[1]) * pull * 0.5 + height * 0.05 * swing(turn, drift[2], drift[3]),
    ];
  };
  const ballAt = (turn: number) => {
    // With ten passes, turn 0.27 is 2.7 legs: leg 2, of which 0.7 is done. The flight is then (0.7
    // - 0.45) / 0.55, about 0.45.
    const leg = Math.floor(turn * chain.length) % chain.length;
    const done = turn * chain.length - Math.floor(turn * chain.length);
    // Who gets the ball keeps it for a moment.
    const flight = Math.min(Math.max((done - 0.45) / 0.55, 0), 1);
    const from = place(players[chain[leg]], turn);
    // The last leg leads back to the first player of the chain. As a leg ends with the player who
    // begins the next, the ball goes over without a jump.
    const to = place(players[chain[(leg + 1) % chain.length]], turn);
    // Bounces only while the ball is held, since flight is 0 for the first 45% of a leg.
    const bounce = sport === basketball && flight === 0 ? Math.abs(swing(turn, 40)) : 0;
    return {
      x: from[0] + (to[0] - from[0]) * flight + 0.01 * width,
      y: from[1] + (to[1] - from[1]) * flight + 0.1,
      up: Math.sin(flight * Math.PI) * (sport === basketball ? 45 : 30) + bounce * 40,
    };
  };

  const size = sport === basketball ? 17 : 9;
  const ball = drawSprite(
    size,
    size,
    `<circle cx="${size / 2}" cy="${size / 2}" r="${size / 2 - 0.7}" fill="${sport.ball}" stroke="#0007"/>`,
  );
  const shadow = drawSprite(
    size,
    6,
    `<ellipse cx="${size / 2}" cy="3" rx="${size / 2}" ry="2.4" fill-opacity=".35"/>`,
  );

  return {
    width: WIDTH,
    height: HEIGHT,
    draw(canvas, turn) {
      const ballNow = ballAt(turn);
      const look = field.at(...focus(turn))[0];
      // Keeps the window within the panorama, with left from 0 to 600. Beyond that, show would
      // copy pixels of a neighbouring row.
      const left = Math.min(Math.max(look - WIDTH / 2, 0), PANORAMA - WIDTH);
      canvas.show(background, left);
      const figures = players
        .map((player) => {
          const [x, y] = place(player, turn);
          // Only the sign is used, to choose which way the figure faces.
          const speed = place(player, turn + 0.004)[0] - x;
          return { player, x, y, speed };
        })
        .sort((a, b) => a.y - b.y);
      // Far players come first, so that nearer ones cover them.
      for (const { player, x, y, speed } of figures) {
        const [screenX, screenY] = field.at(x, y);
        // At y = 34 of 68 this is 2. Without the cap the near edge would give 4, which is already
        // the first row of the figures facing left.
        const depth = Math.min(Math.floor((y / height) * DEPTHS), DEPTHS - 1);
        const strides = kits[player.team][(speed < 0 ? DEPTHS : 0) + Math.max(depth, 0)];
        // The home place puts the players out of step with each other. A whole turn adds 240
        // steps, a multiple of 6, so the run goes on evenly when the clip repeats.
        const sprite = strides[Math.floor(turn * 40 * STRIDES + player.home[1]) % STRIDES];
        // 0.93 of the sprite's 58 units is about 54, the height of the feet and their shadow, so
        // these rest on the player's point of the ground.
        canvas.lay(sprite, screenX - left - sprite.width / 2, screenY - sprite.height * 0.93);
      }
      const [ballX, ballY] = field.at(ballNow.x, ballNow.y);
      canvas.lay(shadow, ballX - left - size / 2, ballY - 3);
      // Comes last and so lies over all the players. Only the ball is lifted; its shadow stays on
      // the ground.
      canvas.lay(ball, ballX - left - size / 2, ballY - size - ballNow.up);
    },
  };
}

/**
 * matchScene compares its argument with these very objects, so a copy of one would lose the
 * keepers or the bounce.
 */
export const footballScene = () => matchScene(football);
export const basketballScene = () => matchScene(basketball);
