import type { Browser, Locator, Page } from '@playwright/test';
import type { CableRecord } from '../server/records/network.ts';
import type { StartedServer } from '../server/startServer.ts';
import { expect, goOffline, signIn, test } from './fixtures.ts';
import { layNetwork } from './layNetwork.ts';

test.use({ serviceWorkers: 'allow', hasTouch: true });

interface Entered {
  /** Marker at the closure, where the cable begins. */
  readonly start?: string;
  /** Marker at the cabinet. */
  readonly end?: string;
  readonly labels?: readonly ('start' | 'end')[];
  readonly drum?: string;
  /** What the same crew enters afterwards. */
  readonly later?: Entered;
}

interface Case {
  readonly atClosure: Entered;
  readonly atCabinet: Entered;
  /**
   * What the second crew has to decide after its delivery: a value that both crews have entered differently, or
   * `labels` if both have recorded something at the same end without contradicting each other.
   */
  readonly contested?: 'start' | 'end' | 'drum' | 'labels';
}

const whole: Entered = { start: '0', end: '150', labels: ['start', 'end'], drum: 'DR-96-01' };
const cases: Readonly<Record<string, Case>> = {
  'one crew enters everything, the other only checks its own label': {
    atClosure: { labels: ['start'] },
    atCabinet: whole,
    contested: 'labels',
  },
  'both crews enter the same': { atClosure: whole, atCabinet: whole },
  'each crew enters its own end, one of them also the drum': {
    atClosure: { start: '0', labels: ['start'], drum: 'DR-96-01' },
    atCabinet: { end: '150', labels: ['end'] },
  },
  'one crew checks a label, the other enters a marker at the same end': {
    atClosure: { end: '150' },
    atCabinet: { labels: ['end'] },
    contested: 'labels',
  },
  'both crews enter different markers at the same end': {
    atClosure: { end: '149' },
    atCabinet: whole,
    contested: 'end',
  },
  'both crews choose different drums': {
    atClosure: { start: '0', labels: ['start'], drum: 'DR-96-02' },
    atCabinet: { end: '150', labels: ['end'], drum: 'DR-96-01' },
    contested: 'drum',
  },
  'one crew corrects its marker before the delivery': {
    atClosure: { end: '149' },
    atCabinet: { end: '150', later: { end: '160' } },
    contested: 'end',
  },
  'one crew corrects its drum, so that only the markers differ': {
    atClosure: { end: '149' },
    atCabinet: { end: '150', drum: 'DR-96-02', later: { drum: 'DR-96-01' } },
    contested: 'end',
  },
  'both crews choose different drums, and one enters a marker later': {
    atClosure: { drum: 'DR-96-02' },
    atCabinet: { drum: 'DR-96-01', later: { end: '260' } },
    contested: 'drum',
  },
};
for (const [first, second] of [
  ['atClosure', 'atCabinet'],
  ['atCabinet', 'atClosure'],
] as const) {
  test(`nothing is lost when two crews record the ends of a cable offline, delivered first: ${first}`, {
    tag: '@offline @field-work',
  }, async ({ page, browser, server }) => {
    test.setTimeout(240_000);
    const { path, cableOf, describe } = lay(server);
    const other = await openPhone(browser, server);
    const phones = { [first]: page, [second]: other };
    await Promise.all([
      signIn(page, 'crew1').then(() => goOffline(page)),
      signIn(other, 'crew3').then(() => goOffline(other)),
    ]);
    for (const [place, phone] of Object.entries(phones)) {
      for (const [name, entries] of Object.entries(cases)) {
        const { later, ...entered } = entries[place as keyof typeof phones & 'atClosure'];
        await enter(phone, `${path}/cables/${cableOf(name).id}`, entered);
        if (later) await enter(phone, `${path}/cables/${cableOf(name).id}`, later);
      }
    }
    const expectSign = (phone: Page, sign: RegExp) =>
      expect(phone.getByRole('button', { name: 'Synchronisierung' })).toHaveClass(sign, { timeout: 60_000 });
    await page.context().setOffline(false);
    // Until the server has been reached, the button may also show an error.
    await expectSign(page, /synced/);
    await other.context().setOffline(false);
    await expectSign(other, /synced|error/);

    await other.goto('/offline?screen=conflicts');
    const cards = other.locator('.queue-item');
    const contested = Object.entries(cases).filter((entry) => entry[1].contested);
    await expect(cards).toHaveCount(contested.length, { timeout: 30_000 });
    for (const [name, entries] of Object.entries(cases)) {
      const cable = cableOf(name);
      const [own, others] = [lastWords(entries[second]), lastWords(entries[first])];
      const card = cards.filter({ hasText: cable.lineIdentifier });
      // The values delivered first are kept. Each value of the other crew is either stored as well or shown on its
      // card.
      expect(describe(cable), name).toMatchObject(tell(others));
      for (const [member, value] of Object.entries(tell(own))) {
        const isKept = async () =>
          describe(cable)[member as keyof ReturnType<typeof describe>] === value ||
          (await card.filter({ hasText: nameValue(value) }).count()) === 1;
        await expect.poll(isKept, { message: `${name}: ${member}`, timeout: 30_000 }).toBe(true);
      }
      const contested = entries.contested ?? 'labels';
      if (contested !== 'labels') await expect(card).toContainText(nameValue(tell(others)[contested]));
    }

    // Entering the refused values again builds on the server's data. The card disappears once all of them are
    // entered.
    const title = 'both crews enter different markers at the same end';
    const [read, own, present] = [
      cableOf(title),
      lastWords(cases[title]?.[second]),
      cases[title]?.[first].end,
    ];
    const card = cards.filter({ hasText: read.lineIdentifier });
    await card.getByRole('link', { name: /Neu erfassen/ }).tap();
    await change(other, async (dialog) => {
      await expect(dialog.getByLabel(/^Endmarkierung/)).toHaveValue(`${present}`);
      await dialog.getByLabel(/^Endmarkierung/).fill(`${own.end}`);
      if (own.labels?.includes('end')) await dialog.getByRole('checkbox').last().check();
    });
    await expect.poll(() => read.ends[1].marker, { timeout: 30_000 }).toBe(Number(own.end));
    await other.goto('/offline?screen=conflicts');
    await expect(cards).toHaveCount(contested.length - 1);
    await expect(card).toHaveCount(0);

    // Discarding only drops the values that the confirmation lists.
    const corrected = 'one crew corrects its drum, so that only the markers differ';
    const before = describe(cableOf(corrected));
    const discarded = cards.filter({ hasText: cableOf(corrected).lineIdentifier });
    await discarded.getByRole('button', { name: /verwerfen/ }).tap();
    const question = other.getByRole('dialog');
    const { end } = lastWords(cases[corrected]?.[second]);
    await expect(question.getByRole('list')).toContainText(nameValue(Number(end)));
    await question.getByRole('button', { name: 'Bestätigen' }).tap();
    await expect(discarded).toHaveCount(0);
    expect(describe(cableOf(corrected))).toEqual(before);
    await other.context().close();
  });
}

function lastWords({ later, ...entered }: Entered = {}): Entered {
  return { ...entered, ...later };
}

/** What a crew has entered, in the format of `describe`. */
function tell({ start, end, labels = [], drum }: Entered) {
  return {
    ...(start && { start: Number(start) }),
    ...(end && { end: Number(end) }),
    ...(labels.includes('start') && { startLabel: true }),
    ...(labels.includes('end') && { endLabel: true }),
    ...(drum && { drum }),
  };
}

/** A value as the card of an operation shows it. */
function nameValue(value: unknown): string | RegExp {
  if (typeof value === 'number') return new RegExp(`\\s${value}\\sm`);
  return value === true ? 'Kabellängenmarkierung angebracht: Ja' : String(value);
}

async function enter(page: Page, path: string, { start, end, labels = [], drum }: Entered) {
  await page.goto(path);
  await change(page, async (dialog) => {
    if (drum) {
      const select = dialog.getByTestId('cable-drum-select');
      await select.selectOption(await select.locator('option', { hasText: drum }).getAttribute('value'));
    }
    if (start) await dialog.getByLabel(/^Anfangsmarkierung/).fill(start);
    if (end) await dialog.getByLabel(/^Endmarkierung/).fill(end);
    const boxes = dialog.getByRole('checkbox');
    if (labels.includes('start')) await boxes.first().check();
    if (labels.includes('end')) await boxes.last().check();
  });
}

async function change(page: Page, fill: (dialog: Locator) => Promise<void>) {
  await page.getByRole('button', { name: 'Bearbeiten' }).first().tap();
  const dialog = page.getByRole('dialog');
  await fill(dialog);
  await dialog.getByRole('button', { name: 'Speichern' }).tap();
  await expect(dialog).toBeHidden();
}

async function openPhone(browser: Browser, server: StartedServer): Promise<Page> {
  const context = await browser.newContext({
    baseURL: server.address,
    locale: 'de-DE',
    hasTouch: true,
    viewport: { width: 360, height: 780 },
  });
  return await context.newPage();
}

/** Lays one cable for each case, from the closure to a separate cabinet. */
function lay(server: StartedServer) {
  const titles = Object.keys(cases);
  const cabinets = titles.map((_, index) => ({ name: `VK ${index + 1}`, activeGroups: [1] }));
  const { project } = layNetwork(server, cabinets);
  const companies = [...server.store.records.companies.values()];
  const drums = companies.map((company) => company.drums).find((some) => some.size > 0);
  const [known] = [...(drums?.values() ?? [])].filter(({ drumNumber }) => drumNumber === 'DR-96-01');
  if (!drums || !known) throw new Error('The demo company has changed');
  const second = { ...known, id: crypto.randomUUID(), drumNumber: 'DR-96-02' };
  drums.set(second.id, second);
  return {
    path: `/projects/${project.id}`,
    describe: ({ ends: [start, end], cableDrumId }: CableRecord) => ({
      start: start.marker,
      end: end.marker,
      startLabel: start.physicalLabelInstalled,
      endLabel: end.physicalLabelInstalled,
      drum: drums.get(cableDrumId ?? '')?.drumNumber,
    }),
    cableOf: (title: string) => {
      const name = `VK ${titles.indexOf(title) + 1}`;
      const cable = [...project.cables.values()].find(({ lineIdentifier }) => lineIdentifier === name);
      if (!cable) throw new Error(`No cable ${name}`);
      return cable;
    },
  };
}
