import { Route, Routes } from 'react-router';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { User } from '../../core/contracts/accounts.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { OfflineDataContext } from '../../offline/hooks/useOfflineData.ts';
import { PeriodReportScreen } from './PeriodReportScreen.tsx';
import { idleKvz, idleMuffe, reportOf } from './reportFixtures.ts';

const projectId = '3f1c9a52-0000-4000-8000-1234567890ab';
const office = { role: 'ADMIN' } as User;
const button = (name: string) => page.getByRole('button', { name });

// Sunday in Berlin, but still Saturday in UTC.
beforeEach(() => vi.setSystemTime('2026-02-28T23:30:00Z'));
afterEach(() => {
  vi.useRealTimers();
});

/** Opens the page. `asked` lists the requests for reports and workbooks in a short form. */
function open(answer: (to: string) => unknown = () => undefined, user = office) {
  const asked: string[] = [];
  const surround = (localOnly: boolean) => (
    <OfflineDataContext value={{ localOnly, ready: true, packages: [], operations: [] }}>
      <Routes>
        <Route path="/projects/:id/period-report" element={<PeriodReportScreen user={user} />} />
      </Routes>
    </OfflineDataContext>
  );
  const { sent, show } = renderWithServer(
    surround(false),
    (to) => {
      if (to.includes('/cables')) return { items: [], total: 0 };
      asked.push(to.replace(/.*\/period/, '').replace('&tz=Europe%2FBerlin', ''));
      return answer(to) ?? reportOf({ kvz: [idleKvz], muffen: [idleMuffe] });
    },
    `/projects/${projectId}/period-report`,
  );
  return { asked, sent, leaveTheNetwork: (isAway: boolean) => show(surround(isAway)) };
}

describe('the shown period', () => {
  it('follows a preset immediately, but the date fields only when the user requests the report', async () => {
    const { asked, leaveTheNetwork } = open();
    await expect.element(page.getByRole('heading', { name: '01.03.2026' })).toBeVisible();
    await button('Diese Woche').click();
    await expect.element(page.getByRole('heading', { name: '23.02.2026 – 01.03.2026' })).toBeVisible();
    await page.getByLabelText('Datum von').fill('2026-02-25');
    await expect.element(page.getByRole('heading', { name: '23.02.2026 – 01.03.2026' })).toBeVisible();

    leaveTheNetwork(true);
    await expect.element(page.getByText('KVz 7')).not.toBeVisible();
    leaveTheNetwork(false);
    await expect.element(page.getByLabelText('Datum von')).toHaveValue('2026-02-25');
    await button('Bericht anzeigen').click();
    await expect.element(page.getByRole('heading', { name: '25.02.2026 – 01.03.2026' })).toBeVisible();
    expect([...new Set(asked)]).toEqual([
      '?dateFrom=2026-03-01&dateTo=2026-03-01',
      '?dateFrom=2026-02-23&dateTo=2026-03-01',
      '?dateFrom=2026-02-25&dateTo=2026-03-01',
    ]);
  });

  it('follows the calendar in a page that stays open overnight', async () => {
    open();
    await expect.element(page.getByRole('heading', { name: '01.03.2026' })).toBeVisible();
    vi.setSystemTime('2026-03-01T23:30:00Z');
    await button('Heute').click();
    await expect.element(page.getByRole('heading', { name: '02.03.2026' })).toBeVisible();
    await expect.element(page.getByLabelText('Datum')).toHaveValue('2026-03-02');
  });

  it('can’t be requested if it ends before it begins', async () => {
    open();
    await button('Dieser Monat').click();
    await page.getByLabelText('Datum von').fill('2026-03-02');
    await expect.element(page.getByRole('alert')).toHaveTextContent('Startdatum');
    for (const name of ['Bericht anzeigen', 'Excel herunterladen', 'In die Cloud hochladen']) {
      await expect.element(button(name)).toBeDisabled();
    }
    await button('Ein Datum').click();
    await expect.element(button('Bericht anzeigen')).toBeEnabled();
  });
});

it('opens the list of a tab, and keeps the tab when the period changes', async () => {
  open();
  await page.getByRole('tab', { name: 'Muffen (1)' }).click();
  await expect.element(page.getByRole('heading', { name: 'M1' })).toBeVisible();
  await expect.element(page.getByText('KVz 7')).not.toBeVisible();
  await button('Gestern').click();
  await expect.element(page.getByRole('heading', { name: '28.02.2026' })).toBeVisible();
  await expect.element(page.getByRole('heading', { name: 'M1' })).toBeVisible();
});

it('reports that no work was done if all totals are zero, even if a list has entries', async () => {
  const report = reportOf({ kvz: [idleKvz] });
  open(() => ({ ...report, summary: { ...report.summary, activeKvzCount: 0 } }));
  await expect.element(page.getByText('keine Arbeiten im Projekt erfasst')).toBeVisible();
  expect(page.getByRole('tab').elements()).toEqual([]);
});

it('opens only for administrators', async () => {
  const { asked } = open(undefined, { role: 'EMPLOYEE' } as User);
  await expect.element(page.getByRole('alert')).toBeVisible();
  expect(asked).toEqual([]);
});

describe('the download of a workbook', () => {
  const answers: Record<string, () => Response> = {
    workbook: () =>
      new Response('PK…', { headers: { 'Content-Disposition': 'attachment; filename="Auenviertel.xlsx"' } }),
    'nameless workbook': () => new Response('PK…'),
    'page of a hotspot': () => new Response('<html>Willkommen</html>'),
    refusal: () => Response.json({ code: 'FORBIDDEN' }, { status: 403 }),
  };

  it.each([
    ['workbook', 'Auenviertel.xlsx', ''],
    ['nameless workbook', 'Duderedi_Projekt_Arbeitsbericht_2026-02-23_2026-03-01.xlsx', ''],
    ['page of a hotspot', '', 'nicht erreichbar'],
    ['refusal', '', 'Berechtigung'],
  ])('saves only workbooks, and reports an error for any other answer: %s', async (answer, file, failure) => {
    const saved: string[] = [];
    vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
      saved.push(this.download);
    });
    const { asked } = open((to) => (to.includes('/export?') ? answers[answer]?.() : undefined));
    await button('Diese Woche').click();
    await button('Excel herunterladen').click();
    if (failure) await expect.element(page.getByRole('alert')).toHaveTextContent(failure);
    await expect.element(button('Excel herunterladen')).toBeEnabled();
    expect(saved).toEqual(file ? [file] : []);
    expect(asked).toContain('/export?dateFrom=2026-02-23&dateTo=2026-03-01&lang=de');
  });
});

it.each<[string, unknown, string]>([
  [
    'stored',
    { job: { status: 'SUCCEEDED', remotePath: '/Nord/a.xlsx', lastError: null } },
    'gespeichert: /Nord/a.xlsx',
  ],
  ['failed', { job: { status: 'FAILED', remotePath: '', lastError: 'Kein Platz' } }, 'Kein Platz'],
  ['not configured', { code: 'CLOUD_PROVIDER_NOT_CONFIGURED' }, 'nicht eingerichtet. Öffnen: Cloud-Speicher'],
])('reports the outcome of an upload to the cloud: %s', async (_, answer, text) => {
  const status = typeof answer === 'object' && answer && 'code' in answer ? 409 : 200;
  const { sent } = open((to) => (to.startsWith('POST') ? Response.json(answer, { status }) : undefined));
  await expect.element(page.getByRole('tab').first()).toBeVisible();
  button('In die Cloud hochladen').element().focus();
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('status')).toHaveTextContent(text);
  expect(sent).toEqual([
    {
      to: `POST /api/projects/${projectId}/reports/period/cloud-upload`,
      body: { dateFrom: '2026-03-01', dateTo: '2026-03-01', tz: 'Europe/Berlin' },
    },
  ]);
  await expect.element(button('In die Cloud hochladen')).toHaveFocus();
});
