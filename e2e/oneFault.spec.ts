import type { Disturbance } from '../server/Switches.ts';
import { type Screen, screens } from './screens.ts';
import { expect, type Site, test } from './screenTest.ts';

const faults: Readonly<Record<string, Disturbance['what']>> = {
  'no answer': { type: 'NEVER_ANSWER' },
  '503': { type: 'REFUSE', status: 503 },
  '429': { type: 'REFUSE', status: 429, code: 'RATE_LIMITED' },
  'a hotspot’s page': { type: 'PRETEND', body: 'HTML' },
  'a gateway’s 403': { type: 'REFUSE', status: 403 },
};
/** A time-out takes 12 s, a rate limit 15; nobody waits much longer for a screen. */
const patienceMs = 30_000;

// Not yet walked whole on a quiet machine: `ONE_FAULT=1` runs it.
test.skip(!process.env.ONE_FAULT);
// Traces of so many visits would take longer than the visits.
test.use({ trace: 'off' });

for (const screen of screens) {
  const { room, login, address } = screen;
  test(`one fault anywhere, ${login} at ${address}`, { tag: `@${room}` }, async ({ site }) => {
    test.setTimeout(300_000);
    const whole = await site.openWhole(screen);
    const expected = await whole.read();
    whole.leave();

    const deadEnds: string[] = [];
    for (const request of nameRequests(whole.requests)) {
      for (const [fault, what] of Object.entries(faults)) {
        const seen = await openBroken(site, screen, { request, what, expected });
        if (seen === expected) continue;
        deadEnds.push(`${request.name}, ${fault}: ${describeDifference(seen, expected)}`);
        await site.forget(login);
      }
    }
    expect(deadEnds).toEqual([]);
  });
}

interface BrokenVisit {
  readonly request: SentRequest;
  readonly what: Disturbance['what'];
  readonly expected: string;
}

/** What stands on the screen in the end, though one of its requests went wrong. */
async function openBroken(site: Site, screen: Screen, { request, what, expected }: BrokenVisit) {
  const { switches } = site.server;
  const { method, path, number } = request;
  switches.disturb({ method, path: `^${path}$`, after: number, what });
  const opened = await site.open(screen);
  const unanswered = what.type === 'NEVER_ANSWER' ? `${method} ${path}` : undefined;
  let seen = '';
  let leap = 500;
  for (let passed = 0; passed < patienceMs; passed += leap) {
    leap = Math.min(2 * leap, 4000);
    await opened.letPass(leap, unanswered);
    seen = await opened.read();
    if (seen === expected) break;
    await opened.retry();
  }
  switches.calm();
  opened.leave();
  return seen;
}

interface SentRequest {
  readonly name: string;
  readonly method: string;
  readonly path: string;
  /** How many of the same went before it. */
  readonly number: number;
}

/** Each request once, and of those that differ only in a record's id the first. */
function nameRequests(sent: readonly string[]): SentRequest[] {
  const withoutIds = (request: string) => request.replace(/[0-9a-f-]{36}/g, '…');
  const firsts = new Map(sent.toReversed().map((request) => [withoutIds(request), request]));
  return [...firsts].flatMap(([name, first]) => {
    const [method = '', path = ''] = first.split(' ');
    const count = sent.filter((request) => request === first).length;
    return Array.from({ length: count }, (_, number) => ({
      name: number === 0 ? name : `${name} (${number + 1}.)`,
      ...{ method, path, number },
    }));
  });
}

function describeDifference(seen: string, expected: string): string {
  let start = 0;
  while (start < seen.length && seen[start] === expected[start]) start += 1;
  const excerpt = (text: string) => text.slice(Math.max(0, start - 20), start + 100);
  return `“${excerpt(seen)}” instead of “${excerpt(expected)}”`;
}
