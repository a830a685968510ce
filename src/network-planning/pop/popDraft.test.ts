import { expect, test } from 'vitest';
import type { PlanningCable, PopWorkspace } from '../../core/contracts/networkPlanning.ts';
import { describeTube, readPopCable } from './popCable.ts';
import {
  changePopDraft,
  chooseTubes,
  discardTube,
  isStored,
  jumpToEvs,
  listLostTubes,
  listOtherSlots,
  makeSaveInput,
  type PopDraft,
  placeTubes,
  reconcilePopDraft,
  removeSaved,
  restartPopDraft,
  showMoreEvs,
  shownStep,
  startPopDraft,
} from './popDraft.ts';

const cable = (fields: Partial<PlanningCable> = {}) =>
  ({ id: 'C', version: 4, kvzId: null, rezizCount: 96, fibersPerTube: 12, ...fields }) as PlanningCable;

const tubes = (...numbers: number[]) =>
  numbers.map((number) => ({ id: `T${number}`, connectionId: 'C', number, rezizCount: 12 }));

const placedAt = (number: number, evsNumber = 1, connectionId = 'C') => ({
  id: `A${number}`,
  sourceTubeId: `T${number}`,
  sourceTube: { connectionId, number },
  evs: { number: evsNumber },
  cassette: { number: 1 },
  position: { code: 'A' as const },
});

type Parts = Pick<PopWorkspace, 'tubes' | 'assignments' | 'reserves'>;
const workspace = (parts: Partial<Parts> = {}): Parts => ({
  tubes: tubes(8, 7, 6, 5, 4, 3, 2, 1),
  assignments: [],
  reserves: [],
  ...parts,
});

const plan = { id: 'P', version: 7, status: 'DRAFT', replacesPlanId: null, technicalChangeId: null } as const;
const slot = (evsNumber: number, cassetteNumber = 1, code: 'A' | 'B' = 'A') => ({
  evsNumber,
  cassetteNumber,
  code,
});

const kvzCable = { kvzId: 'K', kvzPlanConfigured: true, kvzActiveGroups: [1, 2, 3] };

test.each([
  ['tubes 1 to 8 of twelve fibres', {}, {}, 'free selected assigned reserve free free free free'],
  [
    'a cabinet that uses three tubes',
    kvzCable,
    {},
    'free selected assigned reserve cabinetReserve cabinetReserve cabinetReserve cabinetReserve',
  ],
  [
    'a cabinet whose tubes in use haven’t been selected',
    { ...kvzCable, kvzPlanConfigured: false },
    {},
    'cabinetReserve cabinetReserve assigned reserve cabinetReserve cabinetReserve cabinetReserve cabinetReserve',
  ],
  ['tube numbers with a gap', { rezizCount: 36 }, { tubes: tubes(1, 2, 4) }, 'unknown unknown reserve'],
  ['tubes of eight fibres', { fibersPerTube: 8 }, { tubes: tubes(1, 2, 3) }, 'unknown unknown assigned'],
])('determines the state of each tube: %s', (_name, fields, parts, states) => {
  const taken = { assignments: [placedAt(3)], reserves: [{ tubeId: 'T4' }] };
  const read = readPopCable(cable(fields), workspace({ ...taken, ...parts }));
  const shown = read.tubes.map(({ id }) =>
    describeTube(read, id, id === 'T2')
      .split('.')
      .at(-1),
  );
  expect(shown.join(' ')).toBe(states);
  const canBeChosen = read.tubes.filter(({ id }) => read.selectable.has(id)).length;
  expect(canBeChosen).toBe(shown.filter((state) => state === 'free' || state === 'selected').length);
});

const chosen: PopDraft = {
  ...startPopDraft('POP'),
  step: 3,
  planVersion: 7,
  active: ['T1', 'T2'],
  evs: [1, 2],
  overrides: [
    { sourceTubeId: 'T1', ...slot(1) },
    { sourceTubeId: 'T2', ...slot(2) },
  ],
  preview: { items: [], reserveTubeIds: [], token: 'seen' },
  evsFrom: 7,
};

const read = (parts: Partial<Parts>) => readPopCable(cable(), workspace(parts));
const reservesOf = (...numbers: number[]) => numbers.map((number) => ({ tubeId: `T${number}` }));

test('keeps selected tubes that another user has placed or reserved, and drops the outdated placement', () => {
  expect(reconcilePopDraft(chosen, read({ assignments: [placedAt(3, 5)] }))).toBe(chosen);

  const inReserve = reconcilePopDraft(chosen, read({ reserves: reservesOf(1, 5) }));
  expect(inReserve).toMatchObject({ active: ['T1', 'T2'], overrides: chosen.overrides, planVersion: 7 });
  expect(inReserve.takesReserve).toBe(true);
  expect(inReserve.requestId).not.toBe(chosen.requestId);
  expect(shownStep(inReserve)).toBe(2);

  const colleagues = read({ assignments: [placedAt(1, 5)], reserves: reservesOf(2, 3, 4, 5, 6, 7, 8) });
  const lost = reconcilePopDraft(chosen, colleagues);
  expect(lost).toMatchObject({ step: 1, active: ['T1', 'T2'], overrides: [{ sourceTubeId: 'T2' }] });
  expect(listLostTubes(lost.active, colleagues).map(({ id }) => id)).toEqual(['T1']);
  expect(reconcilePopDraft(lost, colleagues)).toBe(lost);
  expect(discardTube(lost, 'T1', plan)).toMatchObject({ active: ['T2'], overrides: lost.overrides });

  const positionTaken = reconcilePopDraft(chosen, read({ assignments: [placedAt(9, 2, 'other cable')] }));
  expect(positionTaken).toMatchObject({ active: ['T1', 'T2'], overrides: [{ sourceTubeId: 'T1' }] });
  expect(positionTaken.requestId).not.toBe(chosen.requestId);
});

test('recognizes a stored save by the positions of its tubes, and drops only the choices that it contains', () => {
  const items = [
    { sourceTubeId: 'T1', group: 1, ...slot(1) },
    { sourceTubeId: 'T2', group: 2, ...slot(2) },
  ];
  const preview = { items, reserveTubeIds: ['T3', 'T4'], token: 'seen' };
  const saved = read({ assignments: [placedAt(1), placedAt(2, 2)], reserves: reservesOf(3, 4, 5, 6, 7, 8) });
  const colleagues = read({
    assignments: [placedAt(1), placedAt(2, 5)],
    reserves: reservesOf(3, 4, 5, 6, 7, 8),
  });
  expect([isStored(preview, saved), isStored(preview, colleagues)]).toEqual([true, false]);

  const sent = { ...chosen, preview, sent: items };
  const allInReserve = { ...chosen, active: [], overrides: [], confirmAllReserve: true };
  for (const draft of [sent, allInReserve]) {
    const left = reconcilePopDraft(draft, saved);
    expect(left).toMatchObject({ step: 1, active: [], evs: [], evsFrom: 7 });
    expect(left.planVersion).toBeUndefined();
    expect(left.requestId).not.toBe(draft.requestId);
  }
  const ticked = chooseTubes(sent, ['T1', 'T2', 'T3'], plan);
  expect(reconcilePopDraft(ticked, saved).active).toEqual(['T3']);
  expect(removeSaved(ticked, sent, 12)).toMatchObject({ active: ['T3'], planVersion: 12 });
  expect(removeSaved(sent, sent, 12).planVersion).toBeUndefined();
});

test('places reserved tubes around positions chosen by hand, and throws if there are too few positions', () => {
  const now = read({ assignments: [placedAt(8, 5)], reserves: reservesOf(1, 2, 3) });
  const option = { number: 1, state: 'NEW' as const, freeCount: 3, occupiedCount: 0 };
  const options = [{ ...option, slots: [slot(1, 2), slot(1, 1, 'B'), slot(1)] }];
  const place = (...active: string[]) => {
    const draft = { ...chosen, active, evs: [1], overrides: [{ sourceTubeId: 'T4', ...slot(1) }] };
    return placeTubes(options, makeSaveInput(draft, cable(), now, plan), now);
  };
  expect(place('T4', 'T2', 'T1')).toMatchObject({
    items: [
      { group: 1, ...slot(1, 1, 'B') },
      { group: 2, ...slot(1, 2) },
      { group: 4, ...slot(1) },
    ],
    reserveTubeIds: ['T5', 'T6', 'T7'],
  });
  expect(() => place('T1', 'T2', 'T3', 'T4')).toThrow('EVS_POSITION_OCCUPIED');
});

test('keeps the plan version of the first choice until the last choice is undone', () => {
  const first = chooseTubes(startPopDraft('POP'), ['T1'], null);
  expect(first.planVersion).toBeNull();
  const second = chooseTubes(first, ['T1', 'T2'], plan);
  expect(second.planVersion).toBeNull();
  expect(chooseTubes(second, [], plan).planVersion).toBeUndefined();
  const allInReserve = changePopDraft(startPopDraft('POP'), { step: 2, confirmAllReserve: true }, plan);
  expect(allInReserve.planVersion).toBe(7);
  expect(restartPopDraft(allInReserve).planVersion).toBeUndefined();
});

test('extends the range of splice units up to its maximum size, then moves it forward', () => {
  const windows = [];
  let shown: Pick<PopDraft, 'evsFrom' | 'evsPageSize'> = startPopDraft('POP');
  for (let press = 0; press < 4; press++) {
    shown = showMoreEvs({ ...startPopDraft('POP'), ...shown });
    windows.push([shown.evsFrom, shown.evsPageSize]);
  }
  expect(windows).toEqual([
    [1, 12],
    [1, 18],
    [1, 24],
    [7, 24],
  ]);
});

test.each(['0', '2.5', '101', '', 'x'])('finds no EVS with the number "%s" among 100', (typed) => {
  expect(jumpToEvs(typed, 100)).toBeUndefined();
  expect(jumpToEvs('100', 100)).toEqual({ evsFrom: 100, evsPageSize: 6 });
});

test('offers a tube all free positions of the selected EVS that no other tube gets', () => {
  const option = (number: number) => ({
    number,
    state: 'NEW' as const,
    freeCount: 3,
    occupiedCount: 0,
    slots: [slot(number, 2), slot(number, 1, 'B'), slot(number)],
  });
  const preview = {
    items: [
      { sourceTubeId: 'T1', group: 1, ...slot(1) },
      { sourceTubeId: 'T2', group: 2, ...slot(1, 1, 'B') },
    ],
    reserveTubeIds: [],
  };
  const draft = { ...chosen, preview, evs: [10, 1] };
  expect(listOtherSlots([option(10), option(2), option(1)], draft, 'T1')).toEqual([
    slot(1),
    slot(1, 2),
    slot(10),
    slot(10, 1, 'B'),
    slot(10, 2),
  ]);
});

test('sends the selected and the placed tubes, sorted by number, with the plan version of the choices', () => {
  const read = readPopCable(cable(), workspace({ assignments: [placedAt(3, 5)] }));
  const draft = { ...chosen, active: ['T8', 'T1'], evs: [10, 9] };
  const newer = { ...plan, version: 9 };
  expect(makeSaveInput(draft, cable(), read, newer)).toMatchObject({
    planId: 'P',
    version: 7,
    popSelection: { cableVersion: 4, activeTubeIds: ['T1', 'T3', 'T8'], evsNumbers: [9, 10] },
    evsToken: 'seen',
  });
  const untouched = makeSaveInput(startPopDraft('POP'), cable(), read, newer);
  expect(untouched.version).toBe(9);
  expect(untouched).not.toHaveProperty('evsToken');
});
