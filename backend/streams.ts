export interface Streams {
  restart(): void;
}
