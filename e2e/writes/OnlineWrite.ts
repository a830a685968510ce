import type { Page } from '@playwright/test';
import type { Records } from '../../server/Store.ts';
import type { Changed } from '../../src/core/api/refreshQueries.ts';

/**
 * A kind of write that a screen sends to the server. Tests check that it survives a lost answer and, if
 * `expectKept` is set, that its unsaved input survives the end of the session.
 */
export interface OnlineWrite {
  readonly name: string;
  /** The kind of change in the refresh table. */
  readonly changed: Changed;
  readonly login: 'office' | 'crew1';
  /** May contain the placeholders that `fillAddress` replaces. */
  readonly address: string;
  /** Method and path below "/api", such as /^PATCH .*\/checklist\//. */
  readonly request: RegExp;
  /** Whether the client repeats the request by itself, since it is idempotent. */
  readonly isRepeated?: boolean;
  /** Resets the demo company to a state in which the write is possible. */
  readonly reset?: (records: Records) => void;
  /** Whether the server may need minutes for it. */
  readonly takesLong?: boolean;
  /** Opens the section or dialog of the write, if the address alone doesn't. */
  readonly open?: (page: Page) => Promise<void>;
  /**
   * Fills in what is to be sent. `word` differs each time. Its last letter selects the record for writes that each
   * record allows only once.
   */
  readonly prepare?: (page: Page, word: string) => Promise<void>;
  /** Continues to type while there is no answer, if that takes other steps than `prepare`. */
  readonly typeOn?: (page: Page, word: string) => Promise<void>;
  /** Whether input that was prepared but never sent would block the next write. */
  readonly blocksNext?: boolean;
  /** Sends the write. */
  readonly press: (page: Page, word: string) => Promise<void>;
  /** Sends the write again after a failure, if that takes other clicks than `press`. */
  readonly pressAgain?: (page: Page, word: string) => Promise<void>;
  /** Expects the screen to show that the server has stored the write. */
  readonly expectStored: (page: Page, word: string) => Promise<void>;
  /** Reverts the write, if it couldn't be repeated otherwise. */
  readonly undo?: (page: Page) => Promise<void>;
  /** Expects the input to be still there after a failure, and after a session that has expired. */
  readonly expectKept?: (page: Page, word: string) => Promise<void>;
}
