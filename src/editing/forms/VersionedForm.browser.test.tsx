import type { ReactNode } from 'react';
import { expect, it, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { z } from 'zod';
import { apiPath } from '../../core/api/apiPath.ts';
import { searchChange, searchIn } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { lineText } from '../../core/contracts/fields.ts';
import { DecimalField } from '../../core/ui/DecimalField.tsx';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { DirtyFlagContext } from '../../core/ui/useDirtyFlag.ts';
import { useServerWrite } from '../writing/useServerWrite.ts';
import { createUnsavedChanges } from './createUnsavedChanges.ts';
import { DraftStoreContext } from './DraftStoreContext.ts';
import { DraftStoreProvider } from './DraftStoreProvider.tsx';
import { useVersionedForm } from './useVersionedForm.ts';
import { VersionedForm } from './VersionedForm.tsx';

const name = page.getByLabelText('Name');
const length = page.getByLabelText('Length');
const reason = page.getByLabelText('Reason');
const saved = page.getByRole('status');
const reload = page.getByRole('button', { name: 'Aktuelle Daten laden' });

it('follows the record until the user types, and sends the current version if the values haven’t changed', async () => {
  const { show, sent } = openForm({ name: 'Nord', length: 12.5, version: 4 });
  show({ name: 'Süd', length: 12.5, version: 5 });
  await expect.element(name).toHaveValue('Süd');
  await length.fill('13,0');
  show({ name: 'Süd', length: 12.5, version: 8 });
  await userEvent.keyboard('{Enter}');
  await expect.element(saved).toHaveTextContent('gespeichert');
  expect(sent()).toEqual([{ name: 'Süd', length: 13, reason: '', version: 8 }]);
});

it('a second save isn’t refused, even if the record was not refetched after the first', async () => {
  const { sent } = openForm({ name: 'Nord', length: null, version: 4 });
  await name.fill(' Nord\u00a0Ost ');
  await userEvent.keyboard('{Enter}');
  await expect.element(saved).toBeVisible();
  await expect.element(name).toHaveFocus();
  await expect.element(name).toHaveValue('Nord Ost');
  await length.fill('7');
  await expect.element(saved).not.toBeInTheDocument();
  await userEvent.keyboard('{Enter}');
  await expect.element(saved).toBeVisible();
  expect(sent().at(-1)).toEqual({ name: 'Nord Ost', length: 7, reason: '', version: 5 });
});

it('doesn’t replace a colleague’s change, and a reload keeps what the user has changed', async () => {
  const { show, sent } = openForm({ name: 'Nord', length: 1, version: 4 });
  await name.fill('Mitte');
  await reason.fill('Renamed');
  show({ name: 'West', length: 3, version: 5 });
  await expect.element(name).toHaveValue('Mitte');
  await expect.element(length).toHaveValue('1');
  await userEvent.keyboard('{Enter}');
  await expect.element(reload).toBeVisible();
  // The message about invalid input replaces the one about the refused save.
  await name.fill('');
  await expect.element(page.getByRole('alert')).toHaveTextContent('Bitte prüfen Sie Ihre Eingaben');
  await name.fill('Mitte');
  await reload.click();
  expect(sent().at(-1)).toMatchObject({ name: 'Mitte', version: 4 });

  await expect.element(length).toHaveValue('3');
  await expect.element(name).toHaveValue('Mitte');
  await expect.element(reason).toHaveValue('Renamed');
  await reason.click();
  await userEvent.keyboard('{Enter}');
  await expect.element(saved).toBeVisible();
  expect(sent().at(-1)).toEqual({ name: 'Mitte', length: 3, reason: 'Renamed', version: 5 });
});

it('keeps the focus while saving, sends once, and blocks input that the answer would replace', async () => {
  const answers = [Promise.withResolvers<object>(), Promise.withResolvers<object>()] as const;
  const cable = { name: 'Nord', length: 1, version: 4 };
  const { sent } = renderWithServer(<CableForm cable={cable} />, (to) =>
    to.startsWith('PATCH') ? answers[sent.length === 1 ? 0 : 1].promise : cable,
  );
  const save = page.getByRole('button', { name: 'Speicher' });
  await name.fill('Mitte');
  await save.click();
  await expect.element(save).toHaveAttribute('aria-disabled', 'true');
  await userEvent.keyboard('{Enter} ');
  await expect.element(save).toHaveFocus();
  expect(length.element().matches('[inert] *')).toBe(true);
  answers[0].resolve({});
  await expect.element(saved).toBeVisible();
  await expect.element(save).toHaveFocus();
  expect(sent).toHaveLength(1);

  await length.fill('7');
  await userEvent.keyboard('{Enter}{Enter}8');
  answers[1].resolve({});
  await expect.element(saved).toBeVisible();
  await expect.element(length).toHaveFocus();
  await expect.element(length).toHaveValue('7');
  expect(sent.map(({ body }) => body)).toMatchObject([{ name: 'Mitte' }, { length: 7 }]);
});

it('sends nothing that is unreadable or violates the contract', async () => {
  const { sent } = openForm({ name: 'Nord', length: 1, version: 4 });
  await length.fill('1o');
  await expect.element(page.getByRole('button', { name: 'Speichern' })).toBeDisabled();
  await length.fill('10');
  await name.fill(' ');
  await expect.element(name).toHaveAttribute('aria-invalid', 'false');
  await userEvent.keyboard('{Enter}');
  await expect.element(name).toHaveAttribute('aria-invalid', 'true');
  await expect.element(page.getByRole('alert')).toBeVisible();
  expect(sent()).toEqual([]);
});

it('keeps what was typed after a failed save that turns out to be stored', async () => {
  let isAway = false;
  let stored: Cable = { name: 'Nord', length: 1, version: 4 };
  const server = renderWithServer(<CableForm cable={stored} />, (to) => {
    if (to.startsWith('PATCH')) {
      const { name, length, version } = CableInput.parse(server.sent.at(-1)?.body);
      stored = { name, length, version: version + 1 };
      isAway = true;
    }
    if (isAway) throw new TypeError('Failed to fetch');
    return stored;
  });
  await name.fill('Mitte');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('alert')).toBeVisible();
  await length.fill('7');
  isAway = false;
  window.dispatchEvent(new Event('online'));
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  await expect.element(length).toHaveValue('7');
  server.show(<CableForm cable={stored} />);
  await length.click();
  await userEvent.keyboard('{Enter}');
  await expect
    .poll(() => server.sent.at(-1)?.body)
    .toEqual({ name: 'Mitte', length: 7, reason: '', version: 5 });
});

it('reports a record that turns out to be stored, and creates another one only after a further click', async () => {
  const notes: string[] = [];
  let isAway = false;
  const { sent } = renderWithServer(<NoteForm />, (to) => {
    if (to.startsWith('POST')) notes.push(String(Object(sent.at(-1)?.body).name));
    isAway ||= to.startsWith('POST') && notes.length === 1;
    if (isAway) throw new TypeError('Failed to fetch');
    return notes;
  });
  await name.fill('KVz 5');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('alert')).toBeVisible();
  await name.fill('KVz 6');
  isAway = false;
  await userEvent.keyboard('{Enter}');
  await expect.element(saved).toHaveTextContent('Schon angelegt: „KVz 5“');
  await expect.element(name).toHaveValue('KVz 6');
  expect(notes).toEqual(['KVz 5']);
  await page.getByRole('button', { name: 'Zusätzlich anlegen' }).click();
  await expect.element(name).toHaveValue('');
  expect(notes).toEqual(['KVz 5', 'KVz 6']);
});

it('doesn’t mistake a value set by a button, or a normalized record, for newer input', async () => {
  const answer = Promise.withResolvers<object>();
  const onSaved = vi.fn();
  const cable = { name: 'Nord', length: 1, version: 4 };
  const { show } = renderWithServer(<CableForm cable={cable} onSaved={onSaved} />, () => answer.promise);
  await name.fill(' Mitte ');
  await page.getByText('Approve').click();
  show(<CableForm cable={{ ...cable, name: 'Mitte', version: 5 }} onSaved={onSaved} />);
  answer.resolve({});
  await expect.poll(() => onSaved.mock.calls).toHaveLength(1);
});

it('restores the input when its screen is opened again, until it is saved', async () => {
  const cable = { name: 'Nord', length: 1, version: 4 };
  const inStore = (content: ReactNode) => <DraftStoreProvider owner="office">{content}</DraftStoreProvider>;
  const form = <CableForm cable={cable} keptAs="cable" />;
  const { show } = renderWithServer(inStore(form), () => ({}));
  await name.fill('Mitte');
  show(inStore(<p>another screen</p>));
  await expect.element(name).not.toBeInTheDocument();
  show(inStore(form));
  await expect.element(name).toHaveValue('Mitte');
  await name.click();
  await userEvent.keyboard('{Enter}');
  await expect.element(saved).toBeVisible();
  show(inStore(<p>another screen</p>));
  await expect.element(name).not.toBeInTheDocument();
  show(inStore(form));
  await expect.element(name).toHaveValue('Nord');
});

it('discards the input when the user cancels', async () => {
  const cable = { name: 'Nord', length: 1, version: 4 };
  const inStore = (content: ReactNode) => <DraftStoreProvider owner="office">{content}</DraftStoreProvider>;
  const form = <CableForm cable={cable} keptAs="cable" onCancel={() => show(inStore(null))} />;
  const { show } = renderWithServer(inStore(form), () => ({}));
  await name.fill('Mitte');
  await page.getByRole('button', { name: 'Abbrechen' }).click();
  await expect.element(name).not.toBeInTheDocument();
  show(inStore(form));
  await expect.element(name).toHaveValue('Nord');
});

it('deletes the draft of a save that succeeds after its screen was closed', async () => {
  const drafts = { store: new Map<string, unknown>(), dirty: new Map<string, boolean>(), shown: new Map() };
  const inStore = (content: ReactNode) => <DraftStoreContext value={drafts}>{content}</DraftStoreContext>;
  const answer = Promise.withResolvers<object>();
  const form = <CableForm cable={{ name: 'Nord', length: 1, version: 4 }} keptAs="cable" />;
  const { show, sent } = renderWithServer(inStore(form), () => answer.promise);
  await name.fill('Mitte');
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => sent.length).toBe(1);
  show(inStore(null));
  await expect.element(name).not.toBeInTheDocument();
  expect(drafts.store.size).toBe(1);
  answer.resolve({});
  await expect.poll(() => [...drafts.store, ...drafts.dirty]).toEqual([]);
});

it('keeps what is typed in a form that was opened again before its earlier save succeeded', async () => {
  const inStore = (content: ReactNode) => <DraftStoreProvider owner="office">{content}</DraftStoreProvider>;
  const answer = Promise.withResolvers<object>();
  const form = <CableForm cable={{ name: 'Nord', length: 1, version: 4 }} keptAs="cable" />;
  const { show, sent } = renderWithServer(inStore(form), (to) =>
    to.startsWith('PATCH') ? answer.promise : {},
  );
  await name.fill('Mitte');
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => sent.length).toBe(1);
  const leave = async () => {
    show(inStore(null));
    await expect.element(name).not.toBeInTheDocument();
  };
  await leave();
  show(inStore(form));
  await name.fill('Mitte links');
  answer.resolve({});
  await new Promise((resolve) => setTimeout(resolve, 300));
  await leave();
  show(inStore(form));
  await expect.element(name).toHaveValue('Mitte links');
});

it('deletes a secret when its screen is closed, and keeps the other input', async () => {
  const store = new Map<string, unknown>();
  const drafts = { store, dirty: new Map<string, boolean>(), shown: new Map() };
  const inStore = (content: ReactNode) => <DraftStoreContext value={drafts}>{content}</DraftStoreContext>;
  const form = <CableForm cable={{ name: '', length: 1, version: 4 }} keptAs="cable" secrets={['reason']} />;
  const { show } = renderWithServer(inStore(form), () => ({}));
  const reason = page.getByLabelText('Reason');
  await reason.fill('secret');
  show(inStore(null));
  await expect.poll(() => [...store]).toEqual([]);

  show(inStore(form));
  await reason.fill('secret');
  await name.fill('Mitte');
  show(inStore(null));
  await expect.poll(() => JSON.stringify([...store])).not.toContain('secret');
  show(inStore(form));
  await expect.element(name).toHaveValue('Mitte');
  await expect.element(reason).toHaveValue('');
});

it.each<[string, () => Promise<void>, readonly [string, string]]>([
  ['forgets its input once that is stored', async () => {}, ['', '']],
  ['keeps a secret that was typed since', () => reason.fill('other'), ['Mitte', 'other']],
  ['keeps a value that was changed since', () => name.fill('Nord'), ['Nord', '']],
])('a form with a secret that is left while it saves, and opened again, %s', async (_, type, left) => {
  const drafts = { store: new Map<string, unknown>(), dirty: new Map<string, boolean>(), shown: new Map() };
  const inStore = (content: ReactNode) => <DraftStoreContext value={drafts}>{content}</DraftStoreContext>;
  const form = <CableForm cable={{ name: '', length: 1, version: 4 }} keptAs="cable" secrets={['reason']} />;
  const answer = Promise.withResolvers<object>();
  const { show, sent } = renderWithServer(inStore(form), (to) =>
    to.startsWith('PATCH') ? answer.promise : {},
  );
  await name.fill('Mitte');
  await reason.fill('secret');
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => sent).toHaveLength(1);
  show(inStore(null));
  await expect.element(name).not.toBeInTheDocument();
  show(inStore(form));
  await expect.element(name).toHaveValue('Mitte');
  await type();
  answer.resolve({});
  await new Promise((resolve) => setTimeout(resolve, 300));
  await expect.element(name).toHaveValue(left[0]);
  await expect.element(reason).toHaveValue(left[1]);
  expect(drafts.dirty.get('cable')).toBe(left[0] !== '');
});

it('reports input again that is typed after a discard, even if the form isn’t kept', async () => {
  const { report, forget, areThere } = createUnsavedChanges();
  const form = <CableForm cable={{ name: '', length: 1, version: 4 }} />;
  renderWithServer(<DirtyFlagContext value={report}>{form}</DirtyFlagContext>, () => ({}));
  await name.fill('Mitte');
  await expect.poll(areThere).toBe(true);
  forget();
  await name.fill('West');
  await expect.poll(areThere).toBe(true);
});

interface Cable {
  readonly name: string;
  readonly length: number | null;
  readonly version: number;
}

const path = apiPath`/cable`;
const cableQuery = readQuery(queryKeys.project('cable'), path, z.looseObject({}));
const CableInput = z.strictObject({
  name: lineText(1, 200),
  length: z.number().nullable(),
  reason: z.string(),
  version: z.int(),
});

/** Renders the form of a record on the server. `show` replaces the record and renders the form with it. */
function openForm(first: Cable) {
  let stored = first;
  const server = renderWithServer(<CableForm cable={first} />, () => {
    const { name, length, version } = CableInput.parse(server.sent.at(-1)?.body);
    if (version !== stored.version) return Response.json({ code: 'STALE_WRITE' }, { status: 409 });
    stored = { name, length, version: version + 1 };
    return stored;
  });
  return {
    sent: () => server.sent.map(({ body }) => body),
    show(next: Cable) {
      stored = next;
      server.show(<CableForm cable={next} />);
    },
  };
}

const Notes = z.array(z.string());
const notesQuery = readQuery(queryKeys.project('notes'), path, Notes);
const NoteInput = z.strictObject({ name: z.string() });

function NoteForm() {
  const write = useServerWrite('project');
  const form = useVersionedForm({
    values: { name: '' },
    contract: NoteInput,
    keptAs: undefined,
    write,
    send(body, then) {
      const search = searchIn(notesQuery, (now, before) => now.slice(before.length).at(0));
      write.mutate(serverWrite<typeof body>('POST', path, body, search), then);
    },
    nameOfCreated: ({ name }) => name,
  });
  return (
    <VersionedForm form={form}>
      <TextField label="Name" {...form.text('name')} />
    </VersionedForm>
  );
}

interface FormProps {
  readonly cable: Cable;
  readonly keptAs?: string;
  readonly secrets?: readonly 'reason'[];
  readonly onCancel?: () => void;
  readonly onSaved?: () => void;
}

function CableForm({ cable, keptAs, secrets, onCancel, onSaved }: FormProps) {
  const write = useServerWrite('project');
  const form = useVersionedForm({
    values: { name: cable.name, length: cable.length, reason: '' },
    numbers: { length: { min: 0, max: 100 } },
    version: cable.version,
    contract: CableInput,
    write,
    send: (body, then) =>
      write.mutate(serverWrite<typeof body>('PATCH', path, body, searchChange(cableQuery)), then),
    keptAs,
    secrets,
    onSaved,
  });
  return (
    <>
      <VersionedForm form={form} onCancel={onCancel}>
        <TextField label="Name" {...form.text('name')} />
        <DecimalField label="Length" {...form.number('length')} />
        <TextField label="Reason" {...form.text('reason')} />
      </VersionedForm>
      <button type="button" onClick={() => form.submitWith({ reason: 'Approved' })}>
        Approve
      </button>
    </>
  );
}
