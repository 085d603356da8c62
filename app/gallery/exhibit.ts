// What a file under entries/ exports: a shared part in each of its states.
import type { ComponentType } from 'react';

export interface Exhibit {
  title: string;
  /** By name. Each stands in a box as wide as the phone; one that fills its box brings its own height. */
  states: Record<string, ComponentType>;
}
