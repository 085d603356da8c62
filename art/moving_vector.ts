// The vector animations: recording, working on a video, and the room's red packet.
import { colour } from './palette';
import type { Picture } from './render';
import {
  animation,
  box,
  eased,
  circle,
  fill,
  gradient,
  group,
  outline,
  part,
  steady,
  stroke,
  zipped,
} from './vector_animation';

const { gold, goldDeep, goldLight, red, white } = colour;

/** The record button at work: its ring runs round and its heart beats. */
function recording() {
  // Two beats fill the 60 frames. The first and last keys are equal, so the scale does not jump
  // when the animation starts again.
  const beat = eased([0, [100, 100]], [15, [88, 88]], [30, [100, 100]], [45, [88, 88]], [60, [100, 100]]);
  // The ring turns at a steady rate, since easing would make it halt at each restart, and 360
  // degrees looks the same as 0. Its visible part grows from 22 to 56 (62 less 6) at frame 30 and
  // shrinks back. The red halo jumps from 108 back to 78 unseen, because its opacity has reached 0
  // by then.
  return animation({ width: 255, height: 255 }, 60, [
    {
      position: [127.5, 127.5],
      scale: beat,
      shapes: [group([box(0, 0, 84, 84, 20), gradient('#FF7A6B', red, [-30, -40], [30, 42])])],
    },
    {
      position: [127.5, 127.5],
      turn: steady([0, 0], [60, 360]),
      shapes: [
        group([
          circle(0, 0, 208),
          part(eased([0, 0], [30, 6], [60, 0]), eased([0, 22], [30, 62], [60, 22])),
          stroke(gold, 14),
        ]),
      ],
    },
    { position: [127.5, 127.5], shapes: [group([circle(0, 0, 208), stroke(white, 14, 55)])] },
    {
      position: [127.5, 127.5],
      scale: eased([0, [78, 78]], [60, [108, 108]]),
      opacity: eased([0, 45], [60, 0]),
      shapes: [group([circle(0, 0, 226), fill(red)])],
    },
  ]);
}

/** A film that is being worked on: its frames run past, and a light goes round. */
function processing() {
  // The holes span -60 to 60, inside the film's half width of 74. At y = -45 or 45 they also stay
  // within its half height of 58.
  const holes = (y: number) => [-54, -27, 0, 27, 54].map((x) => box(x, y, 12, 9, 3));
  // The lists read from front to back: the white triangle stands before the disc on which it lies,
  // and the holes before the film. Triangle and disc share one layer and so swell together. The
  // two rows of holes stay in place and swap brightness, one going from 100 to 45 while the other
  // goes from 45 to 100.
  return animation({ width: 300, height: 300 }, 60, [
    {
      position: [150, 150],
      scale: eased([0, [100, 100]], [15, [112, 112]], [30, [100, 100]], [45, [112, 112]], [60, [100, 100]]),
      shapes: [
        group([
          outline('M-11 -20C-11 -24 -7 -26 -3 -24L22 -5C26 -2 26 2 22 5L-3 24C-7 26 -11 24 -11 20Z'),
          fill(white),
        ]),
        group([circle(3, 0, 70), gradient(gold, goldDeep, [-20, -30], [24, 34])]),
      ],
    },
    {
      position: [150, 150],
      shapes: [
        group([...holes(-45), fill(goldLight)], {
          opacity: eased([0, 100], [30, 45], [60, 100]),
        }),
        group([...holes(45), fill(goldLight)], {
          opacity: eased([0, 45], [30, 100], [60, 45]),
        }),
        group([box(0, 0, 148, 116, 18), gradient('#4B525A', '#2A2F36', [0, -58], [0, 58])]),
      ],
    },
    {
      position: [150, 150],
      turn: steady([0, 0], [60, 360]),
      shapes: [group([circle(0, 0, 246), part(0, eased([0, 12], [30, 46], [60, 12])), stroke(gold, 12)])],
    },
    { position: [150, 150], shapes: [group([circle(0, 0, 246), stroke('#F3E3CF', 12)])] },
  ]);
}

/**
 * The body is centred on 0, 0, so its foot is at y = 46. closedPacket() uses that point as its
 * anchor, and a new height here has to be carried over there.
 */
const packetBody = () => group([box(0, 0, 74, 92, 11), gradient('#E23A33', '#C9201F', [0, -46], [0, 46])]);
/**
 * Every measure follows from size, the outer diameter: a coin of 30 has a square of 7.8 and a ring
 * 22.2 wide. The parameter hides the constant size declared below, which is the packets' canvas.
 */
const coin = (size: number) => [
  group([box(0, 0, size * 0.26, size * 0.26, 1), fill('#C97A12')], { turn: 45 }),
  group([circle(0, 0, size * 0.74), stroke('#E09A22', size * 0.07)]),
  group([circle(0, 0, size), gradient('#FFEFA8', '#F7B733', [-size / 3, -size / 2], [size / 3, size / 2])]),
];
/**
 * Both packets share this canvas and are centred on 52.5, half its width, so one can take the
 * other's place without a shift.
 */
const size = { width: 105, height: 120 };

/** A closed packet that shakes for attention. */
function closedPacket() {
  // The swings fade from -9 to 5 degrees within 20 frames, and the packet then rests until 60.
  // Without the last key at 0, nothing here would state that rest.
  const shake = eased([0, 0], [4, -9], [8, 8], [12, -7], [16, 5], [20, 0], [60, 0]);
  // The anchor puts the packet's foot at 52.5, 106, so it rocks on its lower edge and reaches up
  // to y = 14. Between frames 28 and 40 the coin narrows to 8% of its width and widens again,
  // which looks like a flip.
  return animation(size, 60, [
    {
      position: [52.5, 106],
      anchor: [0, 46],
      turn: shake,
      scale: eased([0, [100, 100]], [8, [106, 106]], [20, [100, 100]], [60, [100, 100]]),
      shapes: [
        group(coin(30), {
          position: [0, -10],
          scale: eased([0, [100, 100]], [28, [100, 100]], [34, [8, 100]], [40, [100, 100]], [60, [100, 100]]),
        }),
        group([
          outline(
            'M-37 -35C-37 -42 -32 -46 -26 -46L26 -46C32 -46 37 -42 37 -35L37 -24C22 -6 -22 -6 -37 -24Z',
          ),
          gradient('#FF9A7A', '#F4553F', [0, -46], [0, -8]),
        ]),
        packetBody(),
      ],
    },
  ]);
}

/** An open packet with coins leaping out. */
function openPacket() {
  // A coin waits hidden until start, peaks 12 frames later and is gone after 24. For leap(30, 10,
  // 50) it rises from 52.5, 62 to 73.5, 12 at frame 22 and falls to 82.5, 74 at frame 34. start
  // must not exceed 36, or the keys would run past the closing one at 60.
  const leap = (x: number, start: number, height: number) => ({
    position: eased(
      [0, [52.5, 62]],
      [start, [52.5, 62]],
      [start + 12, [52.5 + x * 0.7, 62 - height]],
      [start + 24, [52.5 + x, 74]],
      [60, [52.5 + x, 74]],
    ),
    opacity: eased([0, 0], [start, 0], [start + 2, 100], [start + 19, 100], [start + 24, 0], [60, 0]),
    shapes: [group(coin(20), { turn: eased([start, 0], [start + 24, x * 6]) })],
  });
  // The leaping coins stand between the packet's front and its opened flap, so they seem to come
  // out of it. Moving them to either end of the list would break that. Their starts are 10 frames
  // apart, and the last one ends at 54, before the loop closes.
  return animation(size, 60, [
    {
      position: [52.5, 80],
      shapes: [
        group(coin(24), {
          position: [0, 4],
          scale: eased([0, [100, 100]], [30, [114, 114]], [60, [100, 100]]),
        }),
        group([
          outline('M-37 -26C-22 -8 22 -8 37 -26L37 24C37 31 32 35 26 35L-26 35C-32 35 -37 31 -37 24Z'),
          gradient('#FF5E4D', '#D92B2B', [0, -26], [0, 35]),
        ]),
      ],
    },
    leap(-34, 0, 44),
    leap(30, 10, 50),
    leap(-14, 20, 54),
    leap(38, 30, 40),
    {
      position: [52.5, 80],
      shapes: [
        group([
          outline('M-37 -26C-30 -46 -12 -58 0 -58C12 -58 30 -46 37 -26L37 0L-37 0Z'),
          gradient('#B51F22', '#8E1418', [0, -58], [0, -10]),
        ]),
      ],
    },
  ]);
}

/**
 * The ending of a name decides the form in which it is written: .zip wraps the JSON as data.json,
 * while others get the bare JSON.
 */
const animations: Record<string, () => object> = {
  'record.json': recording,
  'dealVideo.zip': processing,
  'redpacket_close.zip': closedPacket,
  'redpacket_open.zip': openPacket,
};

export async function vectorAnimations(): Promise<Picture[]> {
  return Object.entries(animations).map(([name, draw]) => ({
    path: `app/public/assets/file/${name}`,
    // The drawing function runs only when make is called, so listing the pictures costs nothing.
    make: () => {
      const data = Buffer.from(JSON.stringify(draw()));
      return name.endsWith('.zip') ? zipped('data.json', data) : data;
    },
  }));
}
