import { type QueryClient, useQuery, useQueryClient } from '@tanstack/react-query';
import { expect, it, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';
import { z } from 'zod';
import { apiPath } from '../../core/api/apiPath.ts';
import { searchChange, searchIn } from '../../core/api/findWritten.ts';
import { lateRecords } from '../../core/api/lateRecords.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { type EmptyInput, serverWrite } from '../../core/api/serverWrite.ts';
import { wait } from '../../core/platform/wait.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { LateRecords } from './LateRecords.tsx';
import { useServerWrite } from './useServerWrite.ts';

const projectPath = apiPath`/projects/p`;
const Notes = z.array(z.string());
const notesQuery = readQuery(queryKeys.project('p'), projectPath, Notes);

type TickInput = { readonly isDone: boolean };

type NoteInput = { readonly note: string; readonly requestId: string };

interface NotePadProps {
  readonly onDone?: (note: string) => void;
  readonly isCreation?: boolean;
}

/** A project with notes. Each button adds one. */
function NotePad({ onDone = () => {}, isCreation = false }: NotePadProps) {
  const { data: notes = [] } = useQuery(notesQuery);
  const write = useServerWrite('project');
  const search = searchIn(notesQuery, (now, before) => now.slice(before.length).at(0));
  const add = (note: string) =>
    write.mutate(
      serverWrite<NoteInput>('POST', projectPath, { note, requestId: crypto.randomUUID() }, search),
      { onSuccess: () => onDone(note), isCreation },
    );
  return (
    <>
      <p>Notes: {notes.join(', ')}</p>
      <p>{write.status}</p>
      <ErrorAlert error={write.error} />
      {['wet', 'dry'].map((note) => (
        <button type="button" key={note} onClick={() => add(note)}>
          {note}
        </button>
      ))}
    </>
  );
}

function Removal() {
  const write = useServerWrite('project');
  return (
    <>
      <p>{write.status}</p>
      <button
        type="button"
        onClick={() =>
          write.mutate(serverWrite<EmptyInput>('DELETE', apiPath`/projects/p/notes/1`, {}, 'repeatable'))
        }
      >
        remove
      </button>
    </>
  );
}

function Preview({ onShown = () => {} }: { readonly onShown?: () => void }) {
  const write = useServerWrite('preview');
  const ask = () =>
    write.mutate(serverWrite<EmptyInput>('POST', projectPath, {}, 'repeatable'), { onSuccess: onShown });
  return (
    <>
      <p>{write.status}</p>
      <button type="button" onClick={ask}>
        preview
      </button>
    </>
  );
}

function Connection() {
  const write = useServerWrite('cloud');
  const ask = () =>
    write.mutate(
      serverWrite<EmptyInput>('POST', apiPath`/cloud/test`, {}, 'repeatable', { changesNothing: true }),
    );
  return (
    <>
      <p>{write.status}</p>
      <button type="button" onClick={ask}>
        test
      </button>
    </>
  );
}

/** Clicks without waiting until the button has been rendered again. */
function press(note: string) {
  page
    .getByRole('button', { name: note })
    .element()
    .dispatchEvent(new MouseEvent('click', { bubbles: true }));
}

it('ignores a second click on the same write, sends a different write, and ends with refetched data', async () => {
  const notes: string[] = [];
  let readLast = 0;
  const onDone = vi.fn(() => expect(readLast).toBe(2));
  const { sent } = renderWithServer(<NotePad onDone={onDone} />, (to) => {
    if (to.startsWith('POST')) notes.push(notes.length === 0 ? 'wet' : 'dry');
    else readLast = notes.length;
    return notes;
  });
  await expect.element(page.getByText('idle')).toBeVisible();
  press('wet');
  press('wet');
  press('dry');
  await expect.element(page.getByText('success')).toBeVisible();
  expect(sent.map(({ body }) => body)).toMatchObject([{ note: 'wet' }, { note: 'dry' }]);
  expect(onDone.mock.calls.flat().sort()).toEqual(['dry', 'wet']);
  await expect.element(page.getByText('Notes: wet, dry')).toBeVisible();
});

it('shows the failure of a write while another one is running, and after that has succeeded', async () => {
  const second = Promise.withResolvers<object>();
  const answers = [Response.json({ code: 'FORBIDDEN' }, { status: 403 }), second.promise];
  renderWithServer(<NotePad />, (to) => (to.startsWith('POST') ? answers.shift() : []));
  await expect.element(page.getByText('idle')).toBeVisible();
  press('wet');
  press('dry');
  await expect.element(page.getByRole('alert')).toBeVisible();
  await expect.element(page.getByText('pending')).toBeVisible();
  second.resolve({});
  await expect.element(page.getByText('error')).toBeVisible();
  await expect.element(page.getByRole('alert')).toBeVisible();
});

it('hides the failure of a write as soon as that is repeated, even while another one is running', async () => {
  const [second, third] = [Promise.withResolvers<object>(), Promise.withResolvers<object>()];
  const answers = [Response.json({ code: 'FORBIDDEN' }, { status: 403 }), second.promise, third.promise];
  renderWithServer(<NotePad />, (to) => (to.startsWith('POST') ? answers.shift() : []));
  await expect.element(page.getByText('idle')).toBeVisible();
  press('wet');
  press('dry');
  await expect.element(page.getByRole('alert')).toBeVisible();
  press('wet');
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  third.resolve({});
  second.resolve({});
  await expect.element(page.getByText('success')).toBeVisible();
});

it('is still pending when a lost write is found while another one is running', async () => {
  const notes = ['old'];
  const first = Promise.withResolvers<object>();
  let isAway = false;
  const { sent } = renderWithServer(<NotePad />, (to) => {
    if (to.startsWith('POST') && sent.length === 1) return first.promise;
    if (to.startsWith('POST')) notes.push('wet');
    isAway ||= to.startsWith('POST');
    if (isAway) throw new TypeError('Failed to fetch');
    return notes;
  });
  await expect.element(page.getByText('Notes: old')).toBeVisible();
  press('dry');
  await expect.poll(() => sent).toHaveLength(1);
  press('wet');
  await expect.element(page.getByRole('alert')).toBeVisible();
  isAway = false;
  window.dispatchEvent(new Event('online'));
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  await expect.element(page.getByText('pending')).toBeVisible();
  first.resolve({});
  await expect.element(page.getByText('success')).toBeVisible();
});

it('hides the failure of a creation while that is being searched for, since the user has sent it again', async () => {
  const notes = ['old'];
  const found = Promise.withResolvers<readonly string[]>();
  let answer: () => unknown = () => notes;
  renderWithServer(<NotePad isCreation />, (to) => {
    if (!to.startsWith('POST')) return answer();
    answer = () => Promise.reject(new TypeError('Failed to fetch'));
    return answer();
  });
  await expect.element(page.getByText('Notes: old')).toBeVisible();
  press('wet');
  await expect.element(page.getByRole('alert')).toBeVisible();
  answer = () => found.promise;
  press('wet');
  await expect.element(page.getByText('pending')).toBeVisible();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  found.resolve(['old', 'wet']);
  await expect.element(page.getByText('success')).toBeVisible();
});

it.each([
  ['tells the user about a write that fails after its screen was left', NotePad, 'wet', 500, 1],
  ['tells the user nothing about a write that succeeds after its screen was left', NotePad, 'wet', 200, 0],
  ['tells the user nothing about a preview that fails after its screen was left', Preview, 'preview', 500, 0],
  ['tells the user nothing about a test that fails after its screen was left', Connection, 'test', 500, 0],
])('%s', async (_, Screen, button, status, count) => {
  const answer = Promise.withResolvers<Response>();
  const { sent, show } = renderWithServer(<Screen />, (to) => (to.startsWith('POST') ? answer.promise : []));
  await expect.element(page.getByText('idle')).toBeVisible();
  press(button);
  await expect.poll(() => sent).toHaveLength(1);
  show(<LateRecords userId={undefined} />);
  answer.resolve(Response.json({ code: 'SERVER_ERROR' }, { status }));
  const notes = page.getByText('Eine Änderung ist vielleicht nicht gespeichert');
  if (count === 0) await wait(200);
  await expect.poll(() => notes.elements()).toHaveLength(count);
  if (count === 0) return;
  await expect.element(page.getByRole('link', { name: 'Öffnen' })).toBeVisible();
  await page.getByRole('button', { name: 'Schließen' }).click();
  await expect.element(notes).not.toBeInTheDocument();
});

it.each([
  ['tells the user nothing if the server turns out to have stored the write', ['wet'], 0],
  ['tells the user if the server turns out to have nothing of the write', [], 1],
  ['tells the user if the server stays unreachable', undefined, 1],
])('after a lost answer on a closed screen, %s', async (_, found, count) => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  const answer = Promise.withResolvers<Response>();
  let stored: readonly string[] | undefined = [];
  const { sent, show } = renderWithServer(<NotePad />, (to) => {
    if (to.startsWith('POST')) return answer.promise;
    if (!stored) throw new TypeError('Failed to fetch');
    return stored;
  });
  await expect.element(page.getByText('idle')).toBeVisible();
  press('wet');
  await expect.poll(() => sent).toHaveLength(1);
  show(<LateRecords userId={undefined} />);
  await expect.element(page.getByText('pending')).not.toBeInTheDocument();
  // React runs the effects' clean-up later than it removes the screen.
  await vi.advanceTimersByTimeAsync(100);
  stored = undefined;
  answer.reject(new TypeError('Failed to fetch'));
  await vi.advanceTimersByTimeAsync(2000);
  const notes = page.getByText('Eine Änderung ist vielleicht nicht gespeichert');
  expect(notes.elements()).toHaveLength(0);
  stored = found;
  await vi.advanceTimersByTimeAsync(60_000);
  await expect.poll(() => notes.elements()).toHaveLength(count);
  for (const record of lateRecords.list()) lateRecords.remove(record);
  expect(sent).toHaveLength(1);
});

it('finds a new record although the answer was lost, and doesn’t create it again', async () => {
  const notes = ['old'];
  const { sent } = renderWithServer(<NotePad />, (to) => {
    if (to.startsWith('GET')) return notes;
    notes.push('wet');
    throw new TypeError('Failed to fetch');
  });
  await expect.element(page.getByText('Notes: old')).toBeVisible();
  press('wet');
  await expect.element(page.getByText('success')).toBeVisible();
  await expect.element(page.getByText('Notes: old, wet')).toBeVisible();
  expect(sent).toHaveLength(1);
});

it('finds out what became of a lost write as soon as the server is reachable', async () => {
  const notes = ['old'];
  let isAway = false;
  const onDone = vi.fn();
  const { sent } = renderWithServer(<NotePad onDone={onDone} />, (to) => {
    if (to.startsWith('POST')) notes.push('wet');
    isAway ||= to.startsWith('POST');
    if (isAway) throw new TypeError('Failed to fetch');
    return notes;
  });
  await expect.element(page.getByText('Notes: old')).toBeVisible();
  press('wet');
  await expect.element(page.getByText('error')).toBeVisible();
  isAway = false;
  window.dispatchEvent(new Event('online'));
  await expect.element(page.getByText('success')).toBeVisible();
  await expect.element(page.getByText('Notes: old, wet')).toBeVisible();
  expect(onDone).toHaveBeenCalledExactlyOnceWith('wet');
  expect(sent).toHaveLength(1);
});

it.each(['succeeds', 'hangs'])(
  'doesn’t create a record again that has been found, while a refetch is running that %s',
  async (ending) => {
    vi.useFakeTimers({ shouldAdvanceTime: true });
    onTestFinished(() => void vi.useRealTimers());
    const notes = ['old'];
    let isAway = false;
    const refetch = Promise.withResolvers<void>();
    let reads = 0;
    const { sent } = renderWithServer(<NotePad />, async (to) => {
      if (to.startsWith('POST')) notes.push('wet');
      isAway ||= to.startsWith('POST') && sent.length === 1;
      if (isAway) throw new TypeError('Failed to fetch');
      reads += 1;
      // The first read after the failure finds the record, the second one refetches the screen.
      if (reads === 3) await refetch.promise;
      return [...notes];
    });
    await expect.element(page.getByText('Notes: old')).toBeVisible();
    press('wet');
    await expect.element(page.getByText('error')).toBeVisible();
    isAway = false;
    window.dispatchEvent(new Event('online'));
    await expect.poll(() => reads).toBe(3);
    press('wet');
    if (ending === 'succeeds') refetch.resolve();
    else await vi.advanceTimersByTimeAsync(REQUEST_TIMEOUT_MS);
    await expect.element(page.getByText('success')).toBeVisible();
    expect(sent).toHaveLength(1);
  },
);

it.each([
  [200, 'success', 1],
  [500, 'error', 0],
])(
  'doesn’t send a write again while it is running, even if its screen was left and opened again: answer %i',
  async (status, outcome, count) => {
    const answer = Promise.withResolvers<Response>();
    const onDone = vi.fn();
    const screen = (
      <>
        <NotePad onDone={onDone} />
        <LateRecords userId={undefined} />
      </>
    );
    const { sent, show } = renderWithServer(screen, (to) => (to.startsWith('POST') ? answer.promise : []));
    await expect.element(page.getByText('idle')).toBeVisible();
    press('wet');
    await expect.poll(() => sent).toHaveLength(1);
    show(<p>elsewhere</p>);
    await expect.element(page.getByText('elsewhere')).toBeVisible();
    show(screen);
    await expect.element(page.getByText('idle')).toBeVisible();
    press('wet');
    await expect.element(page.getByText('pending')).toBeVisible();
    answer.resolve(Response.json({ code: 'SERVER_ERROR' }, { status }));
    await expect.element(page.getByText(outcome)).toBeVisible();
    expect(sent).toHaveLength(1);
    expect(onDone).toHaveBeenCalledTimes(count);
    // The screen itself shows the failure.
    expect(lateRecords.list()).toEqual([]);
  },
);

it('removes the note about a failed write when that write is repeated successfully, but not after other writes', async () => {
  const answer = Promise.withResolvers<Response>();
  const screen = (
    <>
      <NotePad />
      <Removal />
      <LateRecords userId={undefined} />
    </>
  );
  const { sent, show } = renderWithServer(screen, (to) => {
    if (to.startsWith('GET')) return [];
    return sent.length === 1 ? answer.promise : {};
  });
  await expect.element(page.getByText('idle').first()).toBeVisible();
  press('wet');
  await expect.poll(() => sent).toHaveLength(1);
  show(<LateRecords userId={undefined} />);
  answer.resolve(Response.json({ code: 'SERVER_ERROR' }, { status: 500 }));
  const note = page.getByText('Eine Änderung ist vielleicht nicht gespeichert');
  await expect.element(note).toBeVisible();
  show(screen);
  await page.getByRole('button', { name: 'remove' }).click();
  await expect.element(page.getByText('success')).toBeVisible();
  await expect.element(note).toBeVisible();
  press('dry');
  await expect.element(page.getByText('success').nth(1)).toBeVisible();
  await expect.element(note).toBeVisible();
  press('wet');
  await expect.element(note).not.toBeInTheDocument();
});

/** A list in which each button changes another record. */
function Ticks({ onStored }: { readonly onStored?: (item: string) => void }) {
  const write = useServerWrite('project', { isList: true });
  const path = (item: string) => apiPath`/projects/p/${item}`;
  const search = (item: string) =>
    searchChange(readQuery(queryKeys.project(item), path(item), z.looseObject({})));
  return (
    <>
      <ErrorAlert error={write.error} />
      {['gas', 'seal'].map((item) => (
        <button
          type="button"
          key={item}
          onClick={() =>
            write.mutate(serverWrite<TickInput>('PATCH', path(item), { isDone: true }, search(item)), {
              onStored: () => onStored?.(item),
            })
          }
        >
          {item}
        </button>
      ))}
    </>
  );
}

it('keeps telling the user of a failure in a list after the next change, until the failed one is repeated', async () => {
  const refusal = Response.json({ code: 'STALE_WRITE' }, { status: 409 });
  const { sent } = renderWithServer(
    <>
      <Ticks />
      <LateRecords userId={undefined} />
    </>,
    () => (sent.length === 1 ? refusal.clone() : { isDone: false }),
  );
  const alert = page.getByRole('alert');
  const note = page.getByText('Eine Änderung ist vielleicht nicht gespeichert');
  await page.getByRole('button', { name: 'gas' }).click();
  await expect.element(alert).toBeVisible();
  await expect.element(note).not.toBeInTheDocument();
  press('seal');
  await expect.element(note).toBeVisible();
  await expect.element(alert).not.toBeInTheDocument();
  press('gas');
  await expect.element(note).not.toBeInTheDocument();
  expect(sent).toHaveLength(3);
});

it('tells the user nothing about a refused change in a list that a colleague has already made', async () => {
  const { sent } = renderWithServer(<Ticks />, (to) =>
    to === 'PATCH /api/projects/p/gas'
      ? Response.json({ code: 'STALE_WRITE' }, { status: 409 })
      : { isDone: true },
  );
  const alert = page.getByRole('alert');
  await page.getByRole('button', { name: 'gas' }).click();
  await expect.element(alert).toBeVisible();
  press('seal');
  await expect.element(alert).not.toBeInTheDocument();
  await expect.poll(() => sent).toHaveLength(2);
  await wait(100);
  expect(lateRecords.list()).toEqual([]);
});

it('tells the user nothing about a lost change in a list that was stored before the next one', async () => {
  let isAway = true;
  const { sent } = renderWithServer(<Ticks />, () => {
    if (isAway) throw new TypeError('Failed to fetch');
    return { isDone: true };
  });
  const alert = page.getByRole('alert');
  await page.getByRole('button', { name: 'gas' }).click();
  await expect.element(alert).toBeVisible();
  isAway = false;
  await expect.element(alert, { timeout: 10_000 }).not.toBeInTheDocument();
  press('seal');
  await expect.poll(() => sent.at(-1)?.to).toMatch('seal');
  await wait(100);
  expect(lateRecords.list()).toEqual([]);
});

it('calls the callbacks of a lost change in a list that is found after the next one has begun', async () => {
  let isAway = false;
  const onStored = vi.fn();
  renderWithServer(<Ticks onStored={onStored} />, (to) => {
    if (to === 'PATCH /api/projects/p/gas') isAway = true;
    if (isAway) throw new TypeError('Failed to fetch');
    return { isDone: true };
  });
  await page.getByRole('button', { name: 'gas' }).click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  isAway = false;
  press('seal');
  await expect.poll(() => onStored.mock.calls.flat().sort()).toEqual(['gas', 'seal']);
  expect(lateRecords.list()).toEqual([]);
});

it.each(['still open', 'closed'])(
  'calls the callbacks of lost changes once, and removes their notes, if they are found after a long outage and their list is %s',
  async (state) => {
    vi.useFakeTimers({ shouldAdvanceTime: true });
    onTestFinished(() => void vi.useRealTimers());
    let isAway = false;
    const onStored = vi.fn();
    const { show } = renderWithServer(<Ticks onStored={onStored} />, (to) => {
      isAway ||= to.startsWith('PATCH');
      if (isAway) throw new TypeError('Failed to fetch');
      return { isDone: true };
    });
    const alert = page.getByRole('alert');
    await expect.element(page.getByRole('button', { name: 'gas' })).toBeVisible();
    for (const item of ['gas', 'seal', 'gas']) {
      press(item);
      await expect.element(alert).toBeVisible();
      await vi.advanceTimersByTimeAsync(30_000);
    }
    expect(lateRecords.list()).toHaveLength(2);
    if (state === 'closed') show(<p>elsewhere</p>);
    isAway = false;
    await vi.advanceTimersByTimeAsync(60_000);
    expect(onStored.mock.calls.flat().sort()).toEqual(['gas', 'seal']);
    await expect.element(alert).not.toBeInTheDocument();
    expect(lateRecords.list()).toEqual([]);
  },
);

it('tells the user nothing about a lost write that is repeated successfully while the app still searches for it', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  const answer = Promise.withResolvers<Response>();
  let isAway = false;
  const { sent, show } = renderWithServer(<NotePad />, (to) => {
    if (to.startsWith('POST')) return sent.length === 1 ? answer.promise : {};
    if (isAway) throw new TypeError('Failed to fetch');
    return [];
  });
  await expect.element(page.getByText('idle')).toBeVisible();
  press('wet');
  await expect.poll(() => sent).toHaveLength(1);
  show(<p>elsewhere</p>);
  await vi.advanceTimersByTimeAsync(100);
  answer.reject(new TypeError('Failed to fetch'));
  await vi.advanceTimersByTimeAsync(100);
  show(<NotePad />);
  await expect.element(page.getByText('idle')).toBeVisible();
  press('wet');
  await expect.element(page.getByText('success')).toBeVisible();
  isAway = true;
  await vi.advanceTimersByTimeAsync(60_000);
  expect(sent).toHaveLength(2);
  expect(lateRecords.list()).toEqual([]);
});

it('repeats a lost removal as soon as the server is reachable, and clears the error', async () => {
  let isAway = true;
  const { sent } = renderWithServer(<Removal />, () => {
    if (isAway) throw new TypeError('Failed to fetch');
    return Response.json({ code: 'NOT_FOUND' }, { status: 404 });
  });
  await expect.element(page.getByText('idle')).toBeVisible();
  press('remove');
  await expect.element(page.getByText('error')).toBeVisible();
  isAway = false;
  window.dispatchEvent(new Event('online'));
  await expect.element(page.getByText('success')).toBeVisible();
  expect(sent.every(({ to }) => to.startsWith('DELETE'))).toBe(true);
});

it('doesn’t open a preview that only succeeds when the server is reachable again', async () => {
  let isAway = true;
  const onShown = vi.fn();
  renderWithServer(<Preview onShown={onShown} />, () => {
    if (isAway) throw new TypeError('Failed to fetch');
    return {};
  });
  await expect.element(page.getByText('idle')).toBeVisible();
  press('preview');
  await expect.element(page.getByText('error')).toBeVisible();
  isAway = false;
  window.dispatchEvent(new Event('online'));
  await expect.element(page.getByText('idle')).toBeVisible();
  expect(onShown).not.toHaveBeenCalled();
  press('preview');
  await expect.poll(() => onShown).toHaveBeenCalledOnce();
});

it('sends a creation again if it has never arrived', async () => {
  const notes = ['old'];
  let isAway = true;
  const { sent } = renderWithServer(<NotePad />, (to) => {
    if (to.startsWith('GET')) return notes;
    if (isAway) throw new TypeError('Failed to fetch');
    notes.push('wet');
    return {};
  });
  await expect.element(page.getByText('Notes: old')).toBeVisible();
  press('wet');
  await expect.element(page.getByText('error')).toBeVisible();
  isAway = false;
  press('wet');
  await expect.element(page.getByText('Notes: old, wet')).toBeVisible();
  expect(sent).toHaveLength(2);
});

it('removes each finished write from the cache, since its body may contain a secret', async () => {
  let keptWrites: readonly unknown[] | undefined;
  const look = (cache: QueryClient) => {
    keptWrites = cache.getMutationCache().getAll();
  };
  renderWithServer(<WatchedNotePad look={look} />, () => []);
  await expect.element(page.getByText('idle')).toBeVisible();
  press('wet');
  await expect.element(page.getByText('success')).toBeVisible();
  await expect
    .poll(() => {
      press('look');
      return keptWrites;
    })
    .toEqual([]);
});

function WatchedNotePad({ look }: { readonly look: (cache: QueryClient) => void }) {
  const cache = useQueryClient();
  return (
    <>
      <NotePad />
      <button type="button" onClick={() => look(cache)}>
        look
      </button>
    </>
  );
}
