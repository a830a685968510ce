import { useState } from 'react';
import { MemoryRouter } from 'react-router';
import { beforeEach, expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { nextPaint } from '../../../core/platform/nextPaint.ts';
import { renderForTest } from '../../../core/ui/renderForTest.ts';
import type { StoredPackage } from '../../../offline/offlineTypes.ts';
import {
  PROJECT_ID,
  testAssignment,
  testCable,
  testId,
  testObject,
  testOperation,
  testPackage,
} from '../../../offline/testing/workFixtures.ts';
import { useObjectWork } from '../../object/useObjectWork.ts';
import { MuffeSpliceWorkbench } from './MuffeSpliceWorkbench.tsx';
import { measureLineGaps } from './measureLineGaps.ts';
import type { SpliceControls } from './SpliceParts.tsx';

const kvz = testId('kvz');
const trunk = testCable('trunk', { popId: testId('pop') });
const toKvz = testCable('toKvz', { kvzId: kvz, endpoints: [{ id: kvz, label: 'KVz 7' }] });
const muffe = testObject('M1', {
  kind: 'Muffe',
  assignments: [1, 2, 3].map((tube) =>
    testAssignment(`tube${tube}`, {
      ...{ sourceCableId: trunk.id, sourceTube: tube, targetCableId: toKvz.id, targetTube: tube },
      progress: { completed: tube === 1, version: 0 },
    }),
  ),
});
const cables = [
  { ...trunk, muffeAId: muffe.id },
  { ...toKvz, muffeAId: muffe.id },
];
const stored = testPackage([[muffe, { fieldPlan: { reserves: [] } }]], { cables });
const crossed = testPackage(
  [
    [
      {
        ...muffe,
        assignments: [
          testAssignment('crossed', {
            ...{ sourceCableId: trunk.id, sourceTube: 4, targetCableId: toKvz.id, targetTube: 1 },
            blocked: 'WORK_DEPENDENCY_UNKNOWN',
          }),
        ],
      },
      { fieldPlan: { reserves: [] } },
    ],
  ],
  { cables },
);

beforeEach(() => {
  localStorage.clear();
});

it('keeps a marked splice in position until a filter is clicked, so that a second tap marks no other splice', async () => {
  localStorage.setItem('nrv.muffeSpliceView', 'cards');
  renderForTest(<Closure />);
  await page.getByRole('button', { name: 'Offen (2)' }).click();
  const actions = page.getByRole('button', { name: /^(Spleiß markieren|Gespleißt( Ausstehend)?): / });
  await actions.first().click();
  await expect.element(page.getByRole('button', { name: 'Offen (1)' })).toBeVisible();
  expect(actions.elements().map(({ textContent }) => textContent)).toEqual([
    'Gespleißt Ausstehend',
    'Spleiß markieren',
  ]);
  await page.getByRole('button', { name: 'Offen (1)' }).click();
  expect(actions.elements().map(({ textContent }) => textContent)).toEqual(['Spleiß markieren']);
});

it.each([
  [true, 'Gespleißt Ausstehend'],
  [false, 'Spleiß markieren'],
])(
  'shows a splice as done as soon as it is stored, and only if it is (stored: %s)',
  async (isStored, word) => {
    const disk = Promise.withResolvers<void>();
    const screen = Promise.withResolvers<void>();
    localStorage.setItem('nrv.muffeSpliceView', 'cards');
    renderForTest(
      <Closure
        onComplete={async (_row, showStored) => {
          await disk.promise;
          if (isStored) await showStored();
          else screen.resolve();
          await screen.promise;
        }}
      />,
    );
    const last = page
      .getByRole('button', { name: /^(Spleiß markieren|Gespleißt|Wird gespeichert …)/ })
      .last();
    await last.click();
    await expect.element(last).toHaveTextContent('Wird gespeichert …');
    disk.resolve();
    await expect.poll(() => last.element().textContent).toBe(word);
    screen.resolve();
  },
);

const [red, yellow] = ['rgb(215, 53, 53)', 'rgb(230, 190, 25)'];
it.each([
  // HK-Bd 4 → Bd 1
  ['cards', [yellow, red]],
  // HK-Bd 4 on the left; on the right Bd 1, and HK-Bd 4 again as its source
  ['diagram', [yellow, red, yellow]],
])(
  'shows each tube in its own colour, and why a splice is blocked, in the view "%s"',
  async (view, colors) => {
    localStorage.setItem('nrv.muffeSpliceView', view);
    renderForTest(<Closure shown={crossed} />);
    await expect.element(page.getByText('Die physische KVz-Abhängigkeit ist nicht belegt.')).toBeVisible();
    const swatches = [...document.querySelectorAll('.tube-swatch')];
    expect(swatches.map((swatch) => getComputedStyle(swatch).backgroundColor)).toEqual(colors);
  },
);

it('moves no other splice of the diagram when the highlighted one is marked', async () => {
  localStorage.setItem('nrv.muffeSpliceView', 'diagram');
  renderForTest(<Closure />);
  const marks = page.getByRole('button', { name: 'Markieren' });
  await expect.element(marks.first()).toBeVisible();
  const [picked, next] = marks.elements();
  const distance = () =>
    Number(next?.getBoundingClientRect().top) - Number(picked?.getBoundingClientRect().top);
  picked?.parentElement?.querySelector<HTMLElement>('.tube')?.click();
  await expect.element(page.getByText(/^Aktives Paar/)).toBeVisible();
  const before = distance();
  await marks.first().click();
  await expect.element(page.getByRole('link', { name: 'Falsch markiert?' })).toBeVisible();
  expect(distance()).toBe(before);
});

it('keeps every line at its tubes when tubes move while the diagram keeps its size', async () => {
  localStorage.setItem('nrv.muffeSpliceView', 'diagram');
  const show = renderForTest(<Closure shown={twoTrunks()} />);
  const targets = page.getByRole('button', { name: /^Bd / });
  const rows = () => [...document.querySelectorAll<HTMLElement>('.tube-row')];
  const listPlaces = () => rows().map(({ dataset, offsetTop }) => ({ ...dataset, offsetTop }));
  async function expectLinesToFollow(step: () => unknown) {
    // Otherwise, the browser might report an earlier change of size after the step, which also corrects the lines.
    await nextPaint();
    const before = listPlaces();
    await step();
    await expect.poll(listPlaces).not.toEqual(before);
    expect(measureLineGaps()).toHaveLength(8);
    expect(Math.max(...measureLineGaps())).toBeLessThan(2);
  }

  await expectLinesToFollow(() => targets.first().click());
  await expectLinesToFollow(() => targets.last().click());
  show(<Closure shown={twoTrunks({ blocked: 1 })} />);
  await expect.element(page.getByText('Die physische KVz-Abhängigkeit ist nicht belegt.')).toBeVisible();
  await expectLinesToFollow(() => show(<Closure shown={twoTrunks({ blocked: 3 })} />));
  const names = ['HK 2', 'HK 1'];
  await expectLinesToFollow(() => show(<Closure shown={twoTrunks({ blocked: 3, names })} />));
  const sourceTubes = [2, 1];
  await expectLinesToFollow(() => show(<Closure shown={twoTrunks({ blocked: 3, names, sourceTubes })} />));
});

it('links a marked splice to its entry in the queue, and a delivered one to the plan', async () => {
  localStorage.setItem('nrv.muffeSpliceView', 'cards');
  renderForTest(<Closure />);
  await page.getByRole('button', { name: 'Spleiß markieren' }).first().click();
  const ways = () =>
    page
      .getByRole('link', { name: 'Falsch markiert?', includeHidden: true })
      .elements()
      .map((link) => link.getAttribute('href'));
  await expect
    .poll(ways)
    .toEqual([
      `/offline?screen=queue&project=${PROJECT_ID}#${testId('op1')}`,
      `/projects/${PROJECT_ID}/muffen/${muffe.id}/splice-map?onlineDetails=1#${testId('tube1')}`,
    ]);
});

it('keeps the dark van mode when the splices are opened again', async () => {
  const show = renderForTest(<Closure />);
  await page.getByRole('button', { name: 'Spleißmobil-Modus' }).click();
  const isDark = () => document.querySelector('#field-splices')?.matches('[data-theme="dark"]');
  await expect.poll(isDark).toBe(true);
  show(null);
  await expect.poll(isDark).toBeUndefined();
  show(<Closure />);
  await expect.poll(isDark).toBe(true);
});

/** The closure with two incoming cables, each with two tubes that are spliced to the same cabinet. */
function twoTrunks({ blocked = 0, names = ['HK 1', 'HK 2'], sourceTubes = [1, 2] } = {}): StoredPackage {
  const trunks = names.map((name, index) => ({ ...trunk, id: testId(`trunk${index}`), label: name }));
  const assignments = [1, 2, 3, 4].map((tube) =>
    testAssignment(`tube${tube}`, {
      sourceCableId: trunks[tube > 2 ? 1 : 0]?.id,
      sourceTube: sourceTubes[(tube - 1) % 2],
      targetCableId: toKvz.id,
      targetTube: tube,
      ...(tube === blocked && { blocked: 'WORK_DEPENDENCY_UNKNOWN' }),
    }),
  );
  const atMuffe = [...trunks, toKvz].map((cable) => ({ ...cable, muffeAId: muffe.id }));
  return testPackage([[{ ...muffe, assignments }, { fieldPlan: { reserves: [] } }]], { cables: atMuffe });
}

/** A closure that queues each splice the test marks, unless `onComplete` is given. */
function Closure({
  onComplete,
  shown = stored,
}: Partial<Pick<SpliceControls, 'onComplete'>> & { readonly shown?: StoredPackage }) {
  const [marked, setMarked] = useState<readonly string[]>([]);
  const operations = marked.map((objectId, index) =>
    testOperation(index + 1, {
      operationType: 'SPLICE_COMPLETE',
      objectType: 'SpliceAssignment',
      objectId,
      payload: { completed: true },
    }),
  );
  const work = useObjectWork(shown, operations, { objectId: muffe.id });
  return (
    work && (
      <MemoryRouter>
        <MuffeSpliceWorkbench
          work={work}
          isPage
          isBusy={false}
          isReadOnly={false}
          onComplete={onComplete ?? (async ({ id }) => setMarked((before) => [...before, id]))}
          renderPhotoButton={() => null}
          legacyList={null}
        />
      </MemoryRouter>
    )
  );
}
