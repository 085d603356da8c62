// What a phone on the air and the host say to each other, beside the recording itself: it goes up in pieces, as the
// phone makes them.

/** Where the host takes broadcasts. */
export const PUBLISH_PATH = '/publish';
/** In the query: the picture is H.264 already, which the media server takes as it is. */
export const READY_MADE = 'h264';
/** In the query: names the broadcast, whose newest connection takes the place of those before. */
export const BROADCAST = 'broadcast';
/** In the query: it was on the air until its last connection ended. */
export const RETURNING = 'returning';

/** The host's word that the media server has the stream and keeps it. */
export const ON_AIR = 'on air';

/** The phone's word that it may fall silent, since nobody can see its page any more or it pauses; or that it is back. */
export const HIDDEN = 'hidden';
export const VISIBLE = 'visible';
/** The phone's word that another recording follows. The host pauses the broadcast, and ends the connection. */
export const NEXT = 'next';
/** The phone's word after each piece, which the host says back once it has all before it. */
export const ARRIVED = 'arrived';
/** The phone's word of every second, which the host says back as a sign of life. */
export const ALIVE = 'alive';
/** So long (milliseconds) a broadcast outlives the sight of its page. */
export const HIDDEN_FOR = 60_000;

/** So long (milliseconds) either side waits for a word of the other: connections die without one. */
export const SILENCE = 8_000;

/** The code with which the host ends a connection for good. After any other end, the phone comes back. */
export const REFUSED = 4003;
