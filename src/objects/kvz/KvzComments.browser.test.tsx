import type { ReactNode } from 'react';
import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { User } from '../../core/contracts/accounts.ts';
import { CommentEditInput, type KvzComment } from '../../core/contracts/kvz.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { DraftStoreProvider } from '../../editing/forms/DraftStoreProvider.tsx';
import { KvzComments } from './KvzComments.tsx';
import { kvzFixture } from './kvzFixture.ts';

const text = page.getByRole('textbox', { name: 'Kommentar' });
const scope = page.getByLabelText('Bezug');

it('adds a comment to the selected checklist item', async () => {
  const { sent } = showComments('PIPES');
  await expect.element(page.getByRole('button', { name: 'Kommentar hinzufügen' })).toBeDisabled();
  await text.fill('Rohr fehlt');
  await page.getByRole('button', { name: 'Kommentar hinzufügen' }).click();
  await expect.element(text).toHaveValue('');
  await scope.selectOptions('Allgemeiner Kommentar');
  await text.fill('Tür klemmt');
  await page.getByRole('button', { name: 'Kommentar hinzufügen' }).click();
  await expect
    .poll(() => sent.map(({ body }) => body))
    .toEqual([
      { text: 'Rohr fehlt', itemCode: 'PIPES' },
      { text: 'Tür klemmt', itemCode: null },
    ]);
});

it('keeps a comment that is being written while another one is deleted', async () => {
  vi.spyOn(window, 'confirm').mockReturnValue(true);
  const { sent } = showComments();
  await text.fill('Halb geschr');
  await entry('von Oleg').getByRole('button', { name: 'Löschen' }).click();
  await expect.poll(() => sent.length).toBe(1);
  await expect.element(text).toBeEnabled();
  await expect.element(text).toHaveValue('Halb geschr');
});

it('can’t change a comment that is being saved, even if another one is deleted meanwhile', async () => {
  vi.spyOn(window, 'confirm').mockReturnValue(true);
  const never = new Promise(() => {});
  const { sent } = showComments('', 'ADMIN', (to) => {
    if (to.startsWith('POST')) return never;
    return to.startsWith('GET') ? { items: comments, total: 2 } : {};
  });
  await text.fill('Rohr fehlt');
  await page.getByRole('button', { name: 'Kommentar hinzufügen' }).click();
  await entry('von Oleg').getByRole('button', { name: 'Löschen' }).click();
  await expect.poll(() => sent).toHaveLength(2);
  expect(text.element().closest('[inert]')).not.toBeNull();
});

it('sends the version of an edited comment, and keeps its checklist item', async () => {
  const { sent } = showComments();
  await entry('von Jonas').getByRole('button', { name: 'Bearbeiten' }).click();
  await expect.element(text).toHaveFocus();
  await expect.element(scope).toBeDisabled();
  await expect.element(scope).toHaveValue('CABLE');
  await text.fill('von Jonas, neu');
  await page.getByRole('button', { name: 'Speichern' }).click();
  await expect.poll(() => sent.map(({ body }) => body)).toEqual([{ text: 'von Jonas, neu', version: 4 }]);
});

it('keeps an unfinished comment with its checklist item while another comment is edited, and after the session has ended', async () => {
  const { show } = showComments();
  await scope.selectOptions('Rohrmontage');
  await text.fill('Halb geschr');
  await entry('von Jonas').getByRole('button', { name: 'Bearbeiten' }).click();
  await expect.element(text).toHaveValue('von Jonas');
  await text.fill('von Jonas, halb');

  show(inDraftStore(null));
  await expect.element(text).not.toBeInTheDocument();
  show(inDraftStore(<KvzComments kvz={kvzFixture} user={user} />));
  await expect.element(text).toHaveValue('von Jonas, halb');
  await page.getByRole('button', { name: 'Abbrechen' }).click();
  await expect.element(text).toHaveValue('Halb geschr');
  await expect.element(scope).toHaveValue('PIPES');
});

it('lets employees change only their own comments', async () => {
  showComments(undefined, 'EMPLOYEE');
  await expect.element(entry('von Jonas').getByRole('button', { name: 'Bearbeiten' })).toBeVisible();
  expect(entry('von Oleg').getByRole('button').elements()).toEqual([]);
});

it('keeps the typed change if a colleague has changed the comment and newer ones have moved it to another page', async () => {
  const [first, second] = comments;
  let isStale = false;
  const { sent } = showComments('', 'ADMIN', (to) => {
    if (to.startsWith('PATCH')) {
      if (isStale) return {};
      isStale = true;
      return Response.json({ code: 'STALE_WRITE' }, { status: 409 });
    }
    if (!isStale) return { items: comments, total: 2 };
    return { items: to.includes('page=2') ? [{ ...first, version: 5 }] : [second], total: 2 };
  });
  await entry('von Jonas').getByRole('button', { name: 'Bearbeiten' }).click();
  await text.fill('von Jonas, neu');
  await page.getByRole('button', { name: 'Speichern' }).click();
  await page.getByRole('button', { name: 'Aktuelle Daten laden' }).click();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  await expect.element(text).toHaveValue('von Jonas, neu');
  await page.getByRole('button', { name: 'Speichern' }).click();
  await expect.poll(() => sent.at(-1)?.body).toEqual({ text: 'von Jonas, neu', version: 5 });
});

it.each(['before', 'after'])(
  'stores a second change to a comment that is sent %s the server has answered the first one, and closes the form',
  async (order) => {
    const answer = Promise.withResolvers<object>();
    let stored = makeComment('von Jonas', user.id, null);
    const { sent, show } = showComments('', 'ADMIN', (to) => {
      if (to.startsWith('GET')) return { items: [stored], total: 1 };
      const { text, version } = CommentEditInput.parse(sent.at(-1)?.body);
      if (version !== stored.version) return Response.json({ code: 'STALE_WRITE' }, { status: 409 });
      stored = { ...stored, text, version: version + 1 };
      return sent.length === 1 ? answer.promise : {};
    });
    const save = page.getByRole('button', { name: 'Speichern' });
    await entry('von Jonas').getByRole('button', { name: 'Bearbeiten' }).click();
    await text.fill('Türe klemmt');
    await save.click();
    await expect.poll(() => sent).toHaveLength(1);
    show(inDraftStore(null));
    await expect.element(text).not.toBeInTheDocument();
    show(inDraftStore(<KvzComments kvz={kvzFixture} user={user} />));
    await text.fill('Tür klemmt');
    if (order === 'before') await save.click();
    answer.resolve({});
    if (order === 'after') {
      await expect.element(entry('Türe klemmt')).toBeVisible();
      await save.click();
    }
    await expect.element(entry('Tür klemmt')).toBeVisible();
    await expect.element(page.getByRole('button', { name: 'Kommentar hinzufügen' })).toBeVisible();
    expect(stored.version).toBe(6);
  },
);

const user: User = {
  id: 'cccccccc-0000-4000-8000-000000000001',
  login: 'crew1',
  email: null,
  name: 'Jonas Beck',
  role: 'ADMIN',
  languageMode: 'de',
  mustChangePassword: false,
  organizationId: 'cccccccc-0000-4000-8000-000000000009',
  organizationName: 'Nordlicht Tiefbau',
};
const comments: readonly KvzComment[] = [
  makeComment('von Jonas', user.id, { code: 'CABLE' }),
  makeComment('von Oleg', 'cccccccc-0000-4000-8000-000000000002', null),
];

function makeComment(said: string, authorId: string, item: KvzComment['item']): KvzComment {
  const at = '2026-03-01T08:00:00.000Z';
  const author = { id: authorId, name: 'Somebody' };
  return { id: authorId, text: said, version: 4, createdAt: at, updatedAt: at, author, item };
}

function showComments(
  scope = '',
  role: User['role'] = 'ADMIN',
  answer: (to: string) => unknown = (to) => (to.startsWith('GET') ? { items: comments, total: 2 } : {}),
) {
  return renderWithServer(
    inDraftStore(<KvzComments kvz={kvzFixture} user={{ ...user, role }} />),
    answer,
    `/?scope=${scope}`,
  );
}

function inDraftStore(screen: ReactNode) {
  return <DraftStoreProvider owner={user.id}>{screen}</DraftStoreProvider>;
}

function entry(said: string) {
  return page.getByRole('listitem').filter({ hasText: said });
}
