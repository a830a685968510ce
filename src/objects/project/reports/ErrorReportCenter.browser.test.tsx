import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { type ErrorReport, ErrorReportUpdateInput } from '../../../core/contracts/errorReports.ts';
import { renderWithServer } from '../../../core/ui/renderWithServer.tsx';
import { DirtyFlagContext } from '../../../core/ui/useDirtyFlag.ts';
import { ErrorReportCenter } from './ErrorReportCenter.tsx';

const button = (report: string, name: string) =>
  page.getByRole('article', { name: report }).getByRole('button', { name });
const stateOf = (report: string) =>
  page.getByRole('article', { name: report }).element().querySelector('.badge')?.textContent;
const reasonOf = (report: string) => page.getByRole('article', { name: report }).getByRole('textbox');

it('keeps all rows in place, and a typed reason, while reports are added and closed', async () => {
  const { server, dirty, sent } = showReports([makeReport('A'), makeReport('B'), makeReport('C')]);
  await page.getByRole('combobox', { name: 'Status' }).selectOptions('Offen');
  await reasonOf('A').fill('Ortstermin');
  await expect.poll(() => dirty.size).toBe(1);

  // In the meantime, a colleague has closed report B, and somebody has filed report D.
  server.reports = [makeReport('D'), makeReport('A', 2), makeReport('B', 1, 'DONE'), makeReport('C')];
  poll();
  await expect.poll(listed).toEqual(['A', 'B', 'C', 'D']);
  await expect.poll(() => stateOf('B')).toBe('Erledigt');
  expect(stateOf('C')).toBe('Offen');
  await expect.element(reasonOf('A')).toHaveValue('Ortstermin');

  await button('A', 'Erledigt').click();
  await expect.element(page.getByText('Erledigt: Ortstermin')).toBeVisible();
  expect(sent.map(({ body }) => body)).toEqual([{ version: 2, status: 'DONE', note: 'Ortstermin' }]);
  expect(listed()).toEqual(['A', 'B', 'C', 'D']);
  await expect.element(reasonOf('A')).toHaveValue('');
  await expect.poll(() => dirty.size).toBe(0);

  await page.getByRole('combobox', { name: 'Status' }).selectOptions('Erledigt');
  await expect.poll(listed).toEqual(['A', 'B']);
});

it('requires a reason of three characters for a decision but not to start a review, and keeps it after a refusal', async () => {
  const { server, sent } = showReports([makeReport('A')]);
  await expect.element(button('A', 'In Prüfung')).toBeEnabled();
  for (const [reason, isEnough] of [
    ['  ab  ', false],
    ['abc', true],
  ] as const) {
    await reasonOf('A').fill(reason);
    for (const name of ['Erledigt', 'Abgelehnt']) {
      await expect.poll(() => (button('A', name).element() as HTMLButtonElement).disabled).toBe(!isEnough);
    }
  }

  server.reports = [makeReport('A', 5)];
  await button('A', 'Abgelehnt').click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await expect.element(reasonOf('A')).toHaveValue('abc');
  // The reports were refetched after the refusal, so the next attempt sends the current version.
  await button('A', 'Abgelehnt').click();
  await expect
    .poll(() => sent.map(({ body }) => body))
    .toEqual([
      { version: 0, status: 'REJECTED', note: 'abc' },
      { version: 5, status: 'REJECTED', note: 'abc' },
    ]);
});

it('keeps the next reason that the user types while the outcome of the last review is unknown', async () => {
  const { server, sent } = showReports([makeReport('A')]);
  await reasonOf('A').fill('Ortstermin');
  server.isCutOffByWrite = true;
  await button('A', 'In Prüfung').click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  await reasonOf('A').fill('Ortstermin verschoben');
  server.isCutOffByWrite = false;
  window.dispatchEvent(new Event('online'));
  await expect.element(page.getByText('In Prüfung: Ortstermin')).toBeVisible();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  await expect.element(reasonOf('A')).toHaveValue('Ortstermin verschoben');
  expect(sent).toHaveLength(1);
});

it('hides the controls of a decided report until the user wants to decide again', async () => {
  showReports([makeReport('A', 1, 'REJECTED')]);
  await expect.poll(() => stateOf('A')).toBe('Abgelehnt');
  expect(reasonOf('A').elements()).toEqual([]);
  await page.getByText('Neu entscheiden').click();
  await expect.element(button('A', 'In Prüfung')).toBeVisible();
});

function showReports(reports: ErrorReport[]) {
  const server = { reports, isCutOffByWrite: false };
  const dirty = new Set<string>();
  const report = (key: string, isDirty: boolean) => (isDirty ? dirty.add(key) : dirty.delete(key));
  const { sent } = renderWithServer(
    <DirtyFlagContext value={report}>
      <ErrorReportCenter projectId={idOf('P')} admin />
    </DirtyFlagContext>,
    (to) => {
      const isCutOff = server.isCutOffByWrite && sent.length > 0;
      if (!to.startsWith('GET')) {
        const { version, status, note } = ErrorReportUpdateInput.parse(sent.at(-1)?.body);
        const [, id] = /([^/]+)$/.exec(to) ?? [];
        const reviewed = server.reports.find((candidate) => candidate.id === id);
        if (reviewed?.version !== version) return Response.json({ error: 'STALE_WRITE' }, { status: 409 });
        server.reports = server.reports.map((one) =>
          one === reviewed ? { ...one, version: version + 1, status, statusNote: note } : one,
        );
        if (isCutOff) throw new TypeError('Failed to fetch');
        return {};
      }
      if (isCutOff) throw new TypeError('Failed to fetch');
      const status = new URL(to.slice(4), location.href).searchParams.get('status');
      const items = server.reports.filter((one) => status === null || one.status === status);
      return { items, total: items.length, open: 1 };
    },
  );
  return { server, dirty, sent };
}

function makeReport(name: string, version = 0, status: ErrorReport['status'] = 'OPEN'): ErrorReport {
  return {
    id: idOf(name),
    version,
    status,
    entityType: 'Kvz',
    object: { kind: 'Kvz', id: idOf(name), label: name },
    authorName: 'Jonas',
    createdAt: '2026-03-01T10:00:00.000Z',
    changes: { field: 'address', incorrect: 'Nord', suggested: 'Süd', comment: '' },
  };
}

function idOf(name: string): string {
  return `de000000-0000-4000-8000-0000000000${name.charCodeAt(0)}`;
}

function listed(): (string | undefined)[] {
  return page
    .getByRole('heading', { level: 3 })
    .elements()
    .map(({ textContent }) => textContent?.at(-1));
}

/** Returning to the window refetches the list. */
function poll() {
  window.dispatchEvent(new Event('visibilitychange'));
}
