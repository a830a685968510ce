/*
 * Checks that the history shows people words instead of internal codes. The first test compares
 * the list of known actions with the translations; the second starts a demo site and searches its
 * recorded changes and region notes for names and values that would appear untranslated.
 */
import { expect, it } from 'vitest';
import { nameNote } from '../../src/core/display/nameNote.ts';
import { nameChangedField, nameChangedValue } from '../../src/editing/history/nameChange.ts';
import { texts } from '../../src/translations/texts.ts';
import { categoryByAction } from '../records/activityActions.ts';
import { startDemoSite } from '../startDemoSite.ts';

it.each(['de', 'ru'])('translates every action of the history into "%s"', (language) => {
  const places = ['auditActions', 'editing.actions'];
  const nameless = Object.keys(categoryByAction).filter(
    (action) => !places.some((place) => texts.exists(`${place}.${action}`, { lngs: [language] })),
  );
  expect(nameless).toEqual([]);
});

it('leaves no code untranslated in the history and the sources of the demo projects', async () => {
  const { server } = await startDemoSite('Birkenpark');
  const projects = [...server.store.records.projects.values()];
  const codes = projects.flatMap(({ activity }) => activity.flatMap(({ changes }) => listCodes(changes)));
  const notes = projects.flatMap(({ regions }) =>
    [...regions.values()].map(({ note }) => nameNote(note ?? '')),
  );
  // Closed before the checks, so that a failing one doesn't leave the server running.
  await server.close();
  expect(notes.filter((note) => CODE.test(note))).toEqual([]);
  // This field has no text, since the client never shows it.
  expect([...new Set(codes)]).toEqual(['accessToken']);
});

/**
 * Matches GAS_STOPS and ENCLOSURE, but not POP or RED: a single word needs at least five capitals,
 * so short abbreviations pass.
 */
const CODE = /^[A-Z]+(_[A-Z]+)+$|^[A-Z]{5,}$/;

/** Lists the codes and field names in a change that the client would show without a translation. */
function listCodes(value: unknown, field = ''): string[] {
  if (typeof value === 'string') {
    const shown = nameChangedValue(value, field);
    return CODE.test(shown) ? [shown] : [];
  }
  if (typeof value !== 'object' || value === null) return [];
  // Goes down through objects and arrays. The names in an array are just indexes, so they need no
  // text.
  return Object.entries(value)
    .filter(([name]) => !name.endsWith('Id'))
    .flatMap(([name, member]) => {
      const isNamed = Array.isArray(value) || nameChangedField(name) !== undefined;
      return [...(isNamed ? [] : [name]), ...listCodes(member, name)];
    });
}
