import type { ReactNode } from 'react';
import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { ImportEntry, ImportEntryInput, ImportEntryUpdateInput } from '../../core/contracts/importEntries.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectId } from '../../editing/editingFixtures.ts';
import { createUnsavedChanges } from '../../editing/forms/createUnsavedChanges.ts';
import { DraftStoreProvider } from '../../editing/forms/DraftStoreProvider.tsx';
import { LeaveGuardContext } from '../../editing/forms/LeaveGuardContext.ts';
import { EntryEditor } from './EntryEditor.tsx';

const revisionId = 'bbbbbbbb-0000-4000-8000-000000000001';
const documentId = 'bbbbbbbb-0000-4000-8000-000000000002';
const matchId = 'bbbbbbbb-0000-4000-8000-000000000003';
const entryId = 'bbbbbbbb-0000-4000-8000-000000000004';

const button = (name: string) => page.getByRole('button', { name });
const save = button('Speichern');
const compare = button('Mit Projekt vergleichen');
const confirm = button('Prüfung des Vorschlags bestätigen');
const reason = page.getByLabelText('Grund der Korrektur');

it('creates a new entry only once if the answer is lost, and then continues with that entry', async () => {
  const { sent, losses } = showEditor();
  await page.getByLabelText('Objekttyp').selectOptions('EVS');
  await page.getByLabelText('Nummer').fill('7a');
  await save.click();
  expect(sent).toEqual([]);

  await page.getByLabelText('Nummer').fill('70');
  losses.add('POST');
  await save.click();
  await expect.element(page.getByRole('heading', { name: 'EVS · 70' })).toBeVisible();
  await expect.element(compare).toBeEnabled();
  await expect.element(page.getByLabelText('Nummer')).toHaveValue('70');
  expect(sent.map(({ body }) => body)).toEqual([
    {
      objectType: 'Evs',
      fields: { number: 70 },
      proposedAction: 'CREATE',
      existingObjectId: null,
      regionIds: [],
    },
  ]);
});

it('finds a new entry that was stored without an answer, and keeps the input typed since', async () => {
  const { sent, line, onCreated } = showEditor();
  await page.getByLabelText('Nummer').fill('301');
  line.isCut = true;
  await save.click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await page.getByLabelText('Nummer').fill('302');
  line.isCut = false;
  // Finds out that the first creation was stored, so no second one is sent.
  await save.click();
  await expect.element(page.getByRole('heading', { name: /301$/ })).toBeVisible();
  await expect.element(page.getByLabelText('Nummer')).toHaveValue('302');
  await save.click();
  await expect.element(page.getByRole('heading', { name: /302$/ })).toBeVisible();
  expect(sent.map(({ to }) => to.split(' ')[0])).toEqual(['POST', 'PATCH']);
  await expect.poll(() => onCreated).toHaveBeenCalledExactlyOnceWith(entryId);
});

it('only confirms an entry that was compared in its current state, and recognizes the decision if its answer is lost', async () => {
  const { sent, losses, onClose } = showEditor(makeEntry({ fields: { number: '301' } }));
  await reason.fill('geprüft');
  await compare.click();
  await expect.element(confirm).toBeEnabled();

  await button('Diese mögliche Übereinstimmung wählen').click();
  await expect.element(confirm).toBeDisabled();
  await expect.element(compare).toBeDisabled();
  await save.click();
  await expect.element(compare).toBeEnabled();
  await expect.element(confirm).toBeDisabled();
  await compare.click();
  await expect.element(confirm).toBeEnabled();

  losses.add('POST');
  await confirm.click();
  await expect.poll(() => onClose).toHaveBeenCalled();
  expect(sent.map(({ to, body }) => [to.split('/').at(-1), body])).toEqual([
    ['compare', { version: 0 }],
    [entryId, { version: 1, fields: { number: '301' }, proposedAction: 'LINK', existingObjectId: matchId }],
    ['compare', { version: 2 }],
    ['review', { version: 3, status: 'CONFIRMED', reason: 'geprüft', comparisonToken: 'token 3' }],
  ]);
});

it('keeps the linked object and the regions of an entry after a comparison', async () => {
  const region = { id: 'region', pageNumber: 2 } as ImportEntry['regions'][number];
  const linked = {
    proposedAction: 'LINK',
    existingOrigin: { objectId: matchId },
    regions: [region],
  } as const;
  showEditor(makeEntry({ ...linked, regions: [region] }));
  await compare.click();
  await expect.element(page.getByText('— → Ring 1')).toBeVisible();
  await expect.element(page.getByRole('link', { name: /Seite 2/ })).toBeVisible();
  await expect.element(button('Diese mögliche Übereinstimmung wählen')).not.toBeInTheDocument();
});

it('keeps the typed input after reloading an entry that a colleague has changed', async () => {
  const { sent, stored } = showEditor(makeEntry({ fields: { number: '301' } }));
  await reason.fill('falsche Seite');
  await page.getByLabelText('Nummer').fill('302');
  stored.entry = makeEntry({ fields: { number: '301', address: 'Ring 1' }, version: 4 });
  await save.click();
  await button('Aktuelle Daten laden').click();
  await expect.element(page.getByLabelText('Adresse')).toHaveValue('Ring 1');
  await save.click();
  await button('Vorschlag ablehnen').click();
  await expect.poll(() => sent).toHaveLength(3);
  expect(sent[1]?.body).toMatchObject({ version: 4, fields: { number: '302', address: 'Ring 1' } });
  expect(sent[2]?.body).toEqual({ version: 5, status: 'REJECTED', reason: 'falsche Seite' });
});

it('never discards input without asking, and keeps what is typed while a decision is being sent', async () => {
  const { stored, onClose, askBefore } = showEditor(makeEntry({ fields: { number: '301' } }));
  const number = page.getByLabelText('Nummer');
  await number.fill('302');
  askBefore.mockImplementationOnce(() => {});
  await button('Abbrechen').click();
  await expect.element(number).toHaveValue('302');
  await number.fill('301');

  await reason.fill('falsche Seite');
  const answer = Promise.withResolvers<void>();
  stored.answered = answer.promise;
  await button('Vorschlag ablehnen').click();
  await number.fill('303');
  answer.resolve();
  await expect.element(page.getByText('Abgelehnt')).toBeVisible();
  await expect.element(reason).toHaveValue('');
  await expect.element(number).toHaveValue('303');
  expect(stored.entry?.status).toBe('REJECTED');
  expect(onClose).not.toHaveBeenCalled();
});

it('leaves no unsaved reason behind if the decision is stored after the page was left', async () => {
  const { stored, leave } = showEditor(makeEntry({ fields: { number: '301' } }));
  await reason.fill('falsche Seite');
  const answer = Promise.withResolvers<void>();
  stored.answered = answer.promise;
  await button('Vorschlag ablehnen').click();
  await expect.poll(() => stored.entry?.status).toBe('REJECTED');
  leave();
  await expect.element(reason).not.toBeInTheDocument();
  const canReload = () => window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
  expect(canReload()).toBe(false);
  answer.resolve();
  await expect.poll(canReload).toBe(true);
});

/**
 * Shows the editor with a server that stores a single entry. `losses` contains the methods of writes whose next
 * answer is lost.
 */
function showEditor(entry: ImportEntry | null = null) {
  const stored = { entry, answered: Promise.resolve() };
  const losses = new Set<string>();
  const line = { isCut: false };
  const onClose = vi.fn();
  const onCreated = vi.fn();
  const askBefore = vi.fn((step: () => void) => step());
  const change = (changes: Partial<ImportEntry>) => {
    if (!stored.entry) throw new Error('Nothing is stored');
    stored.entry = { ...stored.entry, ...changes, version: stored.entry.version + 1 };
    return stored.entry;
  };

  function write(path: string, body: unknown): unknown {
    const isStale = stored.entry && Object(body).version !== stored.entry.version;
    if (isStale) return Response.json({ code: 'STALE_WRITE' }, { status: 409 });
    if (path.endsWith('/review')) return change({ status: Object(body).status });
    if (path.endsWith('/compare')) {
      const { existingOrigin, regions, ...entry } = change({});
      const differences = [{ field: 'address', proposed: 'Ring 1' }];
      const candidates = [{ id: matchId, label: 'KVz 301', differences }];
      return { entry, comparison: { token: `token ${entry.version}`, candidates } };
    }
    if (path.endsWith(entryId)) {
      const { fields, proposedAction, existingObjectId } = ImportEntryUpdateInput.parse(body);
      return change({
        fields,
        proposedAction,
        existingOrigin: existingObjectId ? { objectId: existingObjectId } : null,
      });
    }
    const { objectType, fields } = ImportEntryInput.parse(body);
    // The server may store numbers as text.
    const texts = Object.entries(fields).map(([name, value]) => [name, String(value)]);
    stored.entry = makeEntry({ objectType, fields: Object.fromEntries(texts) });
    return stored.entry;
  }

  const unsavedChanges = createUnsavedChanges();
  const inApp = (content: ReactNode) => (
    <LeaveGuardContext value={{ unsavedChanges, askBefore }}>
      <DraftStoreProvider owner="office">{content}</DraftStoreProvider>
    </LeaveGuardContext>
  );
  const { sent, show } = renderWithServer(
    inApp(<EntryEditor {...{ projectId, documentId, revisionId, entry, onCreated, onClose }} />),
    async (to) => {
      const [method = '', path = ''] = to.split(' ');
      if (method !== 'GET') {
        const answer = write(path, sent.at(-1)?.body);
        await stored.answered;
        if (losses.delete(method) || line.isCut) throw new TypeError('Failed to fetch');
        return answer;
      }
      // The connection fails after the write has reached the server, so reads only fail from then on.
      if (line.isCut && stored.entry) throw new TypeError('Failed to fetch');
      if (path.endsWith(entryId)) return stored.entry;
      const items = path.includes('/entries') && stored.entry ? [stored.entry] : [];
      return { items, total: items.length };
    },
  );
  return { sent, stored, losses, line, onCreated, onClose, askBefore, leave: () => show(inApp(null)) };
}

function makeEntry(fields: Partial<ImportEntry>): ImportEntry {
  const rest = { objectType: 'Kvz', fields: {}, status: 'NEW', proposedAction: 'CREATE', version: 0 };
  return ImportEntry.parse({ id: entryId, revisionId, regions: [], ...rest, ...fields });
}
