import { randomUUID } from 'node:crypto';
import type { Page, Route } from '@playwright/test';
import type { Crew } from './createCrew.ts';

/** A tab in which nothing runs. */
export interface FrozenTab {
  /** Lets the tab continue as if this much time had passed. */
  readonly wake: (milliseconds?: number) => Promise<void>;
}

/** A write to the tab's database, and the moment of its transaction at which the tab freezes. */
interface Write {
  readonly moment: 'before the commit' | 'after the commit';
  readonly call: 'add' | 'put' | 'delete';
  readonly key: string;
}

/** Freezes the tab, as a browser does with tabs in the background. */
export async function freeze(crew: Crew, tab: Page): Promise<FrozenTab> {
  const frozen = await expectStandstill(crew, tab);
  tab.evaluate(() => window.standStill()).catch(() => {}); // The tab may be closed while it is frozen.
  return await frozen.reached;
}

/** Freezes the tab at the next write of a record whose key starts with `key`. */
export async function freezeAtWrite(
  crew: Crew,
  tab: Page,
  write: Write,
): Promise<{ readonly reached: Promise<FrozenTab> }> {
  const frozen = await expectStandstill(crew, tab);
  await tab.evaluate(({ moment, call, key }) => {
    let writing: IDBTransaction | undefined;
    const { transaction: begin } = IDBDatabase.prototype;
    IDBDatabase.prototype.transaction = function (...input) {
      const transaction = begin.apply(this, input);
      // Added first, so that the tab freezes before any other listener learns of the commit.
      transaction.addEventListener('complete', () => {
        if (writing !== transaction) return;
        writing = undefined;
        if (moment === 'after the commit') window.standStill();
      });
      return transaction;
    };
    const original = IDBObjectStore.prototype[call] as (target: unknown) => IDBRequest;
    const watched = function (this: IDBObjectStore, target: string | { key?: string; id?: string }) {
      const request = original.call(this, target);
      const written = typeof target === 'string' ? target : (target.key ?? target.id);
      if (!written?.startsWith(key)) return request;
      writing = this.transaction;
      Object.assign(IDBObjectStore.prototype, { [call]: original });
      if (moment === 'before the commit') window.standStill();
      return request;
    };
    Object.assign(IDBObjectStore.prototype, { [call]: watched });
  }, write);
  return frozen;
}

/** Freezes the tab when it is about to encrypt its next record, before it opens the transaction. */
export async function freezeBeforeWrite(
  crew: Crew,
  tab: Page,
): Promise<{ readonly reached: Promise<FrozenTab> }> {
  const frozen = await expectStandstill(crew, tab);
  await tab.evaluate(() => {
    const { encrypt } = SubtleCrypto.prototype;
    SubtleCrypto.prototype.encrypt = function (...input) {
      SubtleCrypto.prototype.encrypt = encrypt;
      window.standStill();
      return encrypt.apply(this, input);
    };
  });
  return frozen;
}

declare global {
  interface Window {
    standStill: () => void;
  }
}

async function expectStandstill({ context }: Crew, tab: Page) {
  const path = `/stand-still/${randomUUID()}`;
  const reached = new Promise<FrozenTab>((resolve) => {
    const answer = (route: Route) =>
      resolve({ wake: (milliseconds = 0) => route.fulfill({ body: String(milliseconds) }) });
    context.route(`**${path}`, answer).catch(() => {}); // Only fails once the test is over.
  });
  await tab.evaluate((address) => {
    // A synchronous request blocks the whole page until it is answered, transactions included.
    window.standStill = () => {
      const request = new XMLHttpRequest();
      request.open('GET', address, false);
      request.send();
      window.device.clock.letPass(Number(request.responseText));
    };
  }, path);
  return { reached };
}
