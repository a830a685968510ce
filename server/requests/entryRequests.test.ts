/*
 * Checks the way of a typed entry from a document into an import: it is created, compared with the
 * objects of the project, and then confirmed or rejected. The helpers `type`, `compare` and
 * `confirm` follow this order, and each needs the result of the one before, since a comparison
 * raises the version and issues the token for the confirmation. The site and its import draft are
 * shared, so entries of earlier tests remain.
 */
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { EntryComparison, ImportDraftAnswer, ImportEntry } from '../../src/core/contracts/importEntries.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import { type DemoSite, type Send, startDemoSite } from '../startDemoSite.ts';

let site: DemoSite;
let office: Send;
let entries: string;
beforeAll(async () => {
  site = await startDemoSite();
  office = await site.signIn('office');
  // The last document has no import draft yet, which the first request confirms with a null
  // revision.
  const document = found([...site.project.documents.values()].at(-1));
  const path = `/documents/${document.id}/import-draft`;
  expect((await office('GET', path)).body).toEqual({ revision: null });
  const { revision } = ImportDraftAnswer.parse((await office('POST', path, {})).body);
  // Starting the draft again must return the existing revision and not create a second one.
  expect((await office('POST', path, {})).body.revision).toEqual(revision);
  entries = `/import-drafts/${revision?.id}/entries`;
});
afterAll(() => site.server.close());

/**
 * Parsing fails for a refused entry, so tests that expect a refusal call `office` themselves.
 */
async function type(objectType: string, fields: object): Promise<ImportEntry> {
  return ImportEntry.parse((await office('POST', entries, { objectType, fields })).body);
}

/**
 * Not a mere query: the entry in the answer has a higher version and the status REVIEWING. Later
 * requests must use it instead of the entry that was passed in.
 */
async function compare({ id, version }: ImportEntry): Promise<EntryComparison> {
  return EntryComparison.parse((await office('POST', `${entries}/${id}/compare`, { version })).body);
}

/**
 * Sends the version and the token as given, and returns the raw answer, so that tests can combine
 * an entry with an older comparison and look at the refusal.
 */
async function confirm({ entry, comparison }: EntryComparison) {
  const body = { version: entry.version, status: 'CONFIRMED', reason: 'Vor Ort geprüft' };
  return office('POST', `${entries}/${entry.id}/review`, { ...body, comparisonToken: comparison.token });
}

it('confirms a new object only in the state that was compared', async () => {
  const typed = await type('Kvz', { number: 'KVz 900', address: 'Neuer Weg 1' });
  const compared = await compare(typed);
  expect(compared).toMatchObject({
    entry: { version: typed.version + 1, status: 'REVIEWING' },
    comparison: { candidates: [], manualReviewRequired: false },
  });
  const update = { fields: { number: 'KVz 901' }, proposedAction: 'CREATE', existingObjectId: null };
  // `typed` still has the version from before the comparison, so this update is stale although
  // nobody edited the fields.
  const stale = await office('PATCH', `${entries}/${typed.id}`, { ...update, version: typed.version });
  expect(stale.body.code).toBe('STALE_WRITE');
  const saved = await office('PATCH', `${entries}/${typed.id}`, {
    ...update,
    version: compared.entry.version,
  });
  // Combines the current version with the token of the old comparison. The version is right, so
  // the refusal shows that the token is tied to the compared state.
  const outdated = { ...compared, entry: ImportEntry.parse(saved.body) };
  expect((await confirm(outdated)).body.code).toBe('STALE_WRITE');
  // A new comparison of the saved entry gives a fitting token.
  expect((await confirm(await compare(outdated.entry))).body).toMatchObject({ status: 'CONFIRMED' });
  // The search for the changed number shows that the update was kept and the refused one left no
  // second entry.
  expect((await office('GET', `${entries}?status=CONFIRMED&search=kvz%20901`)).body.total).toBe(1);
});

it('refuses to link an entry to an object if it contradicts a manual correction of that object', async () => {
  const { project } = site;
  const kvz = findDemoRecord(project.kvz, 'number', 'KVz 3');
  const correction = { address: 'Lindenallee 33' };
  // Makes the manual correction that the entry will contradict: the object has Lindenallee 33 from
  // now on, while the document says Lindenallee 3.
  const corrected = await office('PATCH', `/edit/Kvz/${kvz.id}`, {
    ...{ version: kvz.version, changes: correction },
    ...{ sourceCorrection: true, reason: 'Hausnummer am Schrank' },
  });
  expect(corrected.status).toBe(200);

  // The number is typed as `3` only, and must still lead to KVz 3.
  const typed = await type('Kvz', { number: '3', address: 'Lindenallee 3' });
  const { entry, comparison } = await compare(typed);
  expect(comparison).toMatchObject({ manualReviewRequired: true, manualDeviation: true });
  expect(comparison.candidates).toMatchObject([
    {
      id: kvz.id,
      correction: { reason: 'Hausnummer am Schrank' },
      differences: [{ field: 'address', current: 'Lindenallee 33', proposed: 'Lindenallee 3' }],
    },
  ]);
  // No action was chosen yet, and with a candidate that needs a manual decision the entry can't be
  // confirmed as it is.
  expect((await confirm({ entry, comparison })).body.code).toBe('IMPORT_MATCH_REQUIRES_DECISION');

  async function choose(proposedAction: string, existingObjectId: string | null) {
    // Reads the entry again, because each earlier choice may have raised its version through an
    // update or a comparison.
    const current = ImportEntry.parse((await office('GET', `${entries}/${entry.id}`)).body);
    const { version, fields } = current;
    const update = { version, fields, proposedAction, existingObjectId };
    const saved = await office('PATCH', `${entries}/${entry.id}`, update);
    // A choice can fail when it is saved or when it is confirmed. The caller gets the answer of
    // the step that decided, and needn't know which one it was.
    return saved.status === 200 ? confirm(await compare(ImportEntry.parse(saved.body))) : saved;
  }
  expect((await choose('LINK', null)).body.code).toBe('IMPORT_TARGET_REQUIRED');
  // Linking would accept the address of the document against the manual correction, so it is
  // refused. KEEP with the same object is accepted below.
  expect((await choose('LINK', kvz.id)).body.code).toBe('MANUAL_CORRECTION_CONFLICT');
  expect((await choose('KEEP', kvz.id)).body.status).toBe('CONFIRMED');
});

describe('finds the existing objects that may be meant by', () => {
  // The expected names are parts of the labels. Spelling may differ, as `HK-1` finds `HK 1`, but
  // details must agree: M1 in S99 finds nothing. A microduct number alone is too vague, and needs
  // its bundle.
  it.each<[objectType: string, fields: object, expected: string[]]>([
    ['Muffe', { designation: 'Muffe M1' }, ['S1 · M1']],
    ['Muffe', { designation: 'M1', schachtNumber: 'S99' }, []],
    ['Pop', { designation: 'Aue' }, ['PoP Aue']],
    ['Evs', { number: 1 }, ['EVS 1']],
    ['CableConnection', { cableDesignation: 'HK-1 Bahnhofstraße' }, ['HK 1 Bahnhofstraße']],
    ['Microduct', { number: 1 }, []],
    ['Microduct', { number: 1, bundleDesignation: 'MRV 14 Aue' }, ['MRV 14 Aue']],
    [
      'SpliceAssignment',
      { cableDesignation: 'HK 1 Bahnhofstraße', tubeNumber: 1, ownerDesignation: 'M1' },
      ['M1'],
    ],
  ])('%s %o', async (objectType, fields, expected) => {
    const { comparison } = await compare(await type(objectType, fields));
    // The mapped list must have the same length and order as the candidates, so a surplus
    // candidate fails too. An empty list demands that there is none.
    expect(comparison.candidates.map(({ label }) => label)).toEqual(
      expected.map((name) => expect.stringContaining(name)),
    );
  });
});

it('refuses to confirm an entry without a name, but allows rejecting it', async () => {
  const typed = await type('Muffe', { note: 'unleserlich' });
  // The comparison works without a name; only the confirmation requires it.
  const compared = await compare(typed);
  expect((await confirm(compared)).body.code).toBe('IMPORT_FIELDS_REQUIRED');
  // A rejection carries no comparison token, but still needs the version that the comparison has
  // set.
  const rejection = { version: compared.entry.version, status: 'REJECTED', reason: 'Kein Objekt' };
  const rejected = await office('POST', `${entries}/${typed.id}/review`, rejection);
  expect(rejected.body.status).toBe('REJECTED');
  // `number` isn't a field of a Muffe, so such an entry is refused when it is created and not only
  // at its confirmation.
  expect((await office('POST', entries, { objectType: 'Muffe', fields: { number: 1 } })).body.code).toBe(
    'VALIDATION_ERROR',
  );
});
