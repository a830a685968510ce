import type { Page } from '@playwright/test';
import type { Changed } from '../../src/core/api/refreshQueries.ts';

/** One kind of write that a screen sends to the server, for the road that lets its answer get lost. */
export interface OnlineWrite {
  readonly name: string;
  /** What it changes, as the refresh table names it. */
  readonly changed: Changed;
  readonly login: 'office' | 'crew1';
  /** As in screens.ts. */
  readonly address: string;
  /** Method and path below "/api", such as /^PATCH .*\/checklist\//. */
  readonly request: RegExp;
  /** Opens what is to be sent, and fills it in. `word` is another one each time. */
  readonly prepare?: (page: Page, word: string) => Promise<void>;
  /** Sends it. */
  readonly press: (page: Page, word: string) => Promise<void>;
  /** Sends it once more after a failure, where that takes more or other presses. */
  readonly pressAgain?: (page: Page, word: string) => Promise<void>;
  /** Expects the screen to show that the server has it. */
  readonly expectStored: (page: Page, word: string) => Promise<void>;
  /** Expects what was typed still to be there after a failure. */
  readonly expectKept?: (page: Page, word: string) => Promise<void>;
}
