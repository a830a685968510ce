import type { Page } from '@playwright/test';
import type { Records } from '../../server/Store.ts';
import type { Changed } from '../../src/core/api/refreshQueries.ts';

/**
 * One kind of write that a screen sends to the server, for the road that lets its answer get lost. What is typed for it,
 * if `expectKept` tells, also outlasts the session.
 */
export interface OnlineWrite {
  readonly name: string;
  /** What it changes, as the refresh table names it. */
  readonly changed: Changed;
  readonly login: 'office' | 'crew1';
  /** As in screens.ts. */
  readonly address: string;
  /** Method and path below "/api", such as /^PATCH .*\/checklist\//. */
  readonly request: RegExp;
  /** The client sends it again by itself: it leads to the same each time. */
  readonly isRepeated?: boolean;
  /** Puts the demo company back to where it can be done. */
  readonly reset?: (records: Records) => void;
  /** The server may take minutes for it. */
  readonly takesLong?: boolean;
  /** Opens the section or dialog that isn't open yet where the address leads. */
  readonly open?: (page: Page) => Promise<void>;
  /** Fills in what is to be sent. `word` is another one each time. */
  readonly prepare?: (page: Page, word: string) => Promise<void>;
  /** Types on where no answer comes, if that takes other steps than `prepare`. */
  readonly typeOn?: (page: Page, word: string) => Promise<void>;
  /** What is prepared and never sent stands in the way of the next one. */
  readonly blocksNext?: boolean;
  /** Sends it. */
  readonly press: (page: Page, word: string) => Promise<void>;
  /** Sends it once more after a failure, where that takes more or other presses. */
  readonly pressAgain?: (page: Page, word: string) => Promise<void>;
  /** Expects the screen to show that the server has it. */
  readonly expectStored: (page: Page, word: string) => Promise<void>;
  /** Takes it back, where it can't be done once more. */
  readonly undo?: (page: Page) => Promise<void>;
  /** Expects what was typed still to be there, after a failure and after a session that has ended by itself. */
  readonly expectKept?: (page: Page, word: string) => Promise<void>;
}
