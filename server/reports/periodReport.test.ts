/*
 * Checks period reports by recording work through the change functions and then reading the report
 * for chosen days. Each test works on its own copy of a demo project, makes changes with fixed
 * times, and compares the lists and totals that `makePeriodReport` returns. The cases mostly
 * concern the difference between what was true at the end of the period and what happened before
 * or after it. The helpers look up records by name in the current copy, so they only work once
 * `site` has been set.
 */
import { randomUUID } from 'node:crypto';
import { beforeEach, describe, expect, it } from 'vitest';
import { PeriodReport } from '../../src/core/contracts/periodReport.ts';
import type { Change } from '../Change.ts';
import { addComment } from '../changes/addComment.ts';
import { approvePlan } from '../changes/approvePlan.ts';
import { changeCableEnd } from '../changes/changeCableEnd.ts';
import { deleteComment } from '../changes/changeComment.ts';
import { countKvzCassettes, setKvzLabel, tickKvzItem } from '../changes/changeKvz.ts';
import { changeDirection, chooseMuffeCassettes, tickMuffeItem } from '../changes/changeMuffe.ts';
import { setPopInstallation } from '../changes/changePop.ts';
import { completeSplice } from '../changes/changeSplice.ts';
import { createRevision } from '../changes/createRevision.ts';
import { withdrawPlan } from '../changes/withdrawPlan.ts';
import { makeDemoRecords } from '../demo/makeDemoRecords.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import { findActivePlan } from '../records/findPlan.ts';
import type { ProjectRecord } from '../records/project.ts';
import { Store } from '../Store.ts';
import { makePeriodReport } from './periodReport.ts';
import { ReportPeriod } from './ReportPeriod.ts';

/**
 * The store is shared by the whole file and passed to every report, while the changes go to
 * `site`, a copy of one of its projects.
 */
const store = new Store(undefined, (files) => makeDemoRecords('', files));
const crew = findDemoRecord(store.records.users, 'login', 'crew1');
const demoSite = findDemoRecord(store.records.projects, 'name', 'Auenviertel');
let site: ProjectRecord;
// The changes modify records in place. Without a new copy, ticks, markers and raised versions of
// one test would still be there in the next.
beforeEach(() => {
  site = structuredClone(demoSite);
});

/**
 * The time of a change is set here instead of being read from the clock, so a case can place its
 * work on any day.
 */
const at = (time: string): Change => ({ userId: crew.id, at: time, newId: randomUUID });
/**
 * With one argument, the report covers a single day. Parsing the result also fails the test if the
 * report breaks the contract.
 */
const report = (dateFrom: string, dateTo = dateFrom) =>
  PeriodReport.parse(
    makePeriodReport(store, site, ReportPeriod.parse({ dateFrom, dateTo, tz: 'Europe/Berlin' })),
  );

// These days are long after the demo company's own work. The report covers the second day.
const [before, during, later, after] = [
  at('2090-03-01T10:00:00.000Z'),
  at('2090-03-02T10:00:00.000Z'),
  at('2090-03-02T12:00:00.000Z'),
  at('2090-03-03T10:00:00.000Z'),
];
/**
 * The day of `during` and `later`, which are 11:00 and 13:00 in Berlin. `before` and `after` are
 * on the days next to it.
 */
const day = '2090-03-02';

/**
 * These are functions because `site` is replaced before each test. A record that was looked up
 * once would belong to an old copy.
 */
const kvz = (number = 'KVz 7') => findDemoRecord(site.kvz, 'number', number);
const muffe = (name: string) => findDemoRecord(site.muffen, 'designation', name);
const pop = () => findDemoRecord(site.pops, 'designation', 'PoP Aue');

describe('the report about a KVz', () => {
  // Reads the item's version again for each call, so that one case can tick and reopen the same
  // item several times.
  const tick = (change: Change, completed = true) => {
    const { version } = found(kvz().checklist.find(({ code }) => code === 'PIPES'));
    tickKvzItem(site, kvz(), change, 'PIPES', { completed, version });
  };
  // Passes the planned number back unchanged, so only the installed number differs between calls.
  const mount = (change: Change, installedCassettes: number) => {
    const { plannedCassettes, cassetteVersion: version } = kvz();
    countKvzCassettes(site, kvz(), change, { plannedCassettes, installedCassettes, version });
  };
  // Expected for a KVz that is listed because of an entry on that day, although no lasting change
  // came of it.
  const untouched = { checklistCompletedCodes: [], cassettesUpdated: false };

  // `undefined` means that the KVz must be missing from the report. This differs from `untouched`,
  // where it is listed without completed work.
  it.each<[name: string, work: () => void, done: object | undefined]>([
    ['a completed item', () => tick(during), { checklistCompletedCodes: ['PIPES'] }],
    [
      'an item that was reopened on the same day',
      () => {
        // Both entries are in the period, so the value at its end is false and the item doesn't
        // count as completed.
        tick(during);
        tick(later, false);
      },
      untouched,
    ],
    [
      'an item that was reopened on a later day',
      () => {
        // The reopening comes after the end of the period and can't change what the report says
        // about the day before.
        tick(during);
        tick(after, false);
      },
      { checklistCompletedCodes: ['PIPES'] },
    ],
    [
      'an earlier completed item that was reopened and completed again',
      () => {
        // The tick of the previous day is the value before the period. The item goes from true to
        // false and back to true, so nothing was newly completed.
        tick(before);
        tick(during, false);
        tick(later);
      },
      untouched,
    ],
    [
      'work on other days',
      () => [before, after].forEach((change, index) => void tick(change, index === 0)),
      undefined,
    ],
    [
      'some cassettes, with the others installed later',
      () => {
        // The report shows 3, the number at the end of the day, although the record already
        // contains 4.
        mount(before, 1);
        mount(during, 3);
        mount(after, 4);
      },
      { ...untouched, cassettesUpdated: true, installedCassettes: 3, plannedCassettes: 4 },
    ],
    [
      'the last cassettes',
      () => {
        // The expected number is the 4 cassettes reached by then, not the 3 that were added on the
        // day.
        mount(before, 1);
        mount(during, 4);
      },
      { ...untouched, cassettesUpdated: true, installedCassettes: 4 },
    ],
    [
      'cassettes that were removed again',
      () => {
        // The second entry replaces only the value at the end and keeps the one from before the
        // day. Both are 0, so there is no update.
        mount(during, 4);
        mount(later, 0);
      },
      untouched,
    ],
    [
      'two comments, one of them deleted',
      () => {
        // The second comment is deleted on the next day, but it no longer counts for the day when
        // it was written either.
        const point = { kind: 'Kvz', id: kvz().id } as const;
        addComment(site, point, during, { text: 'Zu' });
        deleteComment(site, addComment(site, point, later, { text: 'Offen' }), after, 0);
      },
      { ...untouched, commentsAdded: 1 },
    ],
    [
      'a deleted comment only',
      () => {
        // Without the comment nothing is left that would list the KVz, so the report has no entry
        // for it.
        const comment = addComment(site, { kind: 'Kvz', id: kvz().id }, during, { text: 'Offen' });
        deleteComment(site, comment, after, 0);
      },
      undefined,
    ],
  ])('lists the work of the day for %s', (_, work, done) => {
    work();
    const { kvz: reported, summary } = report(day);
    // The list has one entry or none, so this also fails if work appears at a KVz that wasn't
    // changed.
    expect(reported.map(({ doneInPeriod }) => doneInPeriod)).toEqual(
      done === undefined ? [] : [expect.objectContaining(done)],
    );
    expect(summary.activeKvzCount).toBe(reported.length);
  });

  it('lists the remaining issues of a completed KVz', () => {
    const cabinet = kvz('KVz 50');
    // The label isn't one of the checklist items. Its absence appears as an issue code, while the
    // checklist has nothing open.
    setKvzLabel(site, cabinet, during, { cableLabelInstalled: false, version: cabinet.labelVersion });
    expect(report(day).kvz).toMatchObject([
      {
        status: 'COMPLETED_WITH_ISSUES',
        remainingWork: {
          isFullyCompleted: false,
          remainingChecklistItems: [],
          cablesMissingLengthCount: 0,
          issueCodes: ['CABLE_LABEL_MISSING'],
        },
      },
    ]);
  });

  it('counts photos by the day of their upload, except removed ones', () => {
    const [first, second, third] = [...site.photos.values()].filter(({ kind }) => kind === 'Kvz');
    // Only the first photo counts: the second was removed, and the third was uploaded a day later.
    // The last activity stays at `during`, so the removed photo doesn't affect the time either.
    const photos = [
      { ...found(first), uploadedAt: during.at },
      { ...found(second), uploadedAt: later.at, removedAt: after.at },
      { ...found(third), uploadedAt: after.at },
    ];
    for (const photo of photos) site.photos.set(photo.id, photo);
    expect(report(day).kvz).toMatchObject([
      { number: 'KVz 1', lastActivityAt: during.at, doneInPeriod: { photosAdded: 1 } },
    ]);
  });
});

// Berlin is one hour ahead of UTC in January and two in July. So 22:30 UTC is still 23:30 on 10
// January, but already 00:30 on 11 July.
it.each([
  ['2090-01-10T22:30:00.000Z', '2090-01-10'],
  ['2090-01-10T23:30:00.000Z', '2090-01-11'],
  ['2090-07-10T21:30:00.000Z', '2090-07-10'],
  ['2090-07-10T22:30:00.000Z', '2090-07-11'],
])('counts work at %s for the day %s', (time, expected) => {
  tickKvzItem(site, kvz(), at(time), 'PIPES', { completed: true, version: 0 });
  // Builds the 9th to the 12th of the same month. Asking for the neighbouring days too shows that
  // the work counts on exactly one of them.
  const days = [9, 10, 11, 12].map((date) => `${time.slice(0, 8)}${String(date).padStart(2, '0')}`);
  expect(days.filter((date) => report(date).kvz.length > 0)).toEqual([expected]);
});

it('counts the length of a cable once, on the day when its last marker was recorded', () => {
  // Records the marker at one end of a cable. The length is the difference between both markers,
  // so a single one gives no length yet.
  const mark = (name: string, side: 0 | 1, change: Change, marker: number) => {
    const cable = findDemoRecord(site.cables, 'cableDesignation', name);
    changeCableEnd(site, cable, cable.ends[side], change, { marker, version: cable.ends[side].version });
  };
  mark('VK 4 Wiesenweg', 0, during, 100.1);
  mark('VK 5 Gartenstraße', 0, during, 20.2);
  mark('VK 5 Gartenstraße', 1, later, 50.5);
  mark('VK 4 Wiesenweg', 1, after, 130.2);

  // Returns the total first, then one text for each cable at a Muffe or KVz, so that a cable
  // measured at both ends is visible twice.
  const measured = (...days: [string, string?]) => {
    const { summary, muffen, kvz: cabinets } = report(...days);
    const cables = [
      ...muffen.map(
        ({ designation, doneInPeriod }) => [designation, doneInPeriod.cablesMeasuredInPeriod] as const,
      ),
      ...cabinets.map(({ number, doneInPeriod }) => [number, doneInPeriod.cablesMeasured] as const),
    ];
    const lengths = cables.flatMap(([name, list]) =>
      list.map(({ lengthMeters }) => `${name}: ${lengthMeters}`),
    );
    return [summary.totalCableMetersInPeriod, ...lengths];
  };
  // VK 5 has both markers, 50.5 − 20.2 = 30.3, and is listed at M4 and KVz 4 but added once. VK 4
  // has only its first marker by then, so its length is null and adds nothing.
  expect(measured(day)).toEqual([30.3, 'M1: null', 'M4: 30.3', 'KVz 4: 30.3']);
  // Only the end at M2 was recorded on this day, but the length also needs the earlier marker:
  // 130.2 − 100.1 = 30.1.
  expect(measured('2090-03-03')).toEqual([30.1, 'M2: 30.1']);
  // At the end of both days VK 4 has its two markers, so M1 now shows the length too. The total is
  // 30.1 + 30.3 = 60.4.
  expect(measured(day, '2090-03-03')).toEqual([60.4, 'M1: 30.1', 'M2: 30.1', 'M4: 30.3', 'KVz 4: 30.3']);

  // The report doesn't change when the cable's end is moved later.
  const [end] = findDemoRecord(site.cables, 'cableDesignation', 'VK 4 Wiesenweg').ends;
  // The log entry contains the point where the marker was recorded, and that takes precedence over
  // the end's current point. Otherwise the work would move from M1 to the POP.
  end.point = { kind: 'Pop', id: pop().id };
  expect(measured(day)).toEqual([30.3, 'M1: null', 'M4: 30.3', 'KVz 4: 30.3']);
});

it('reports completed and remaining splices at Muffen and POPs, with or without a splice plan', () => {
  // Takes a splice by its position in the active plan, so the indexes below depend on the order of
  // the demo plan's assignments.
  const splice = (ownerId: string, index: number, change: Change, completed = true) => {
    const plan = found(findActivePlan(site, ownerId));
    const assignment = found(plan.assignments[index]);
    completeSplice(site, plan, assignment, change, { completed, version: assignment.progress.version });
  };
  const [m1, m2] = [muffe('M1'), muffe('M2')];
  splice(m1.id, 3, during);
  splice(m1.id, 4, during);
  // Reopens the second splice on the same day, so M1 has one completed splice instead of two.
  splice(m1.id, 4, later, false);
  splice(pop().id, 2, during);
  setPopInstallation(site, pop(), during, { completed: true, version: 0 });
  const direction = found(m2.works[0]);
  // M2 has no splice plan. Marking the whole direction as spliced counts as one splice.
  changeDirection(site, m2, direction, during, { legacySpliced: true, version: direction.version });
  tickMuffeItem(site, m2, during, 'ENCLOSURE', { completed: true, version: 0 });
  chooseMuffeCassettes(site, m2, during, { installedCassettes: 6, version: 0 });

  const { muffen, pops, summary } = report(day);
  // The total of 3 consists of one splice each at M1, M2 and the POP.
  expect(summary).toMatchObject({ activeMuffeCount: 2, activePopCount: 1, totalSplicesDoneInPeriod: 3 });
  // The remaining work describes the present state: 3 of the 6 splices at M1 are complete, but
  // only one was done on this day.
  expect(muffen).toMatchObject([
    {
      designation: 'M1',
      doneInPeriod: {
        spliceDetailsInPeriod: [
          { sourceCable: 'HK 1 Bahnhofstraße', sourceTube: 4, targetLabel: 'VK 2 Lindenallee · Bd 1' },
        ],
      },
      remainingWork: {
        splicesRemaining: 3,
        splicesCompletedTotal: 3,
        splicesTotal: 6,
        remainingDirections: [
          { directionLabel: expect.stringContaining('M2'), remainingSplices: 1 },
          { directionLabel: 'KVz 1', remainingSplices: 1 },
          { directionLabel: 'KVz 3', remainingSplices: 1 },
        ],
        remainingChecklistItems: ['CABLE'],
      },
    },
    {
      designation: 'M2',
      doneInPeriod: {
        splicesCompletedInPeriod: 1,
        checklistCompletedInPeriod: ['ENCLOSURE'],
        installedCassettes: 6,
        cassettesUpdatedInPeriod: true,
      },
      remainingWork: { isFullyCompleted: false, splicesRemaining: 1, splicesTotal: 2 },
    },
  ]);
  expect(pops).toMatchObject([
    {
      completedWorkOnly: {
        installationCompletedInPeriod: true,
        evsSpliceDetailsInPeriod: [{ evsNumber: 1, cassetteNumber: 2, positionCode: 'A', sourceTube: 3 }],
      },
    },
  ]);
});

it('counts a splice on the day of its completion, even if its plan is replaced or withdrawn later', () => {
  const m1 = muffe('M1');
  const splice = (change: Change, completed = true) => {
    const plan = found(findActivePlan(site, m1.id));
    const assignment = found(plan.assignments[3]);
    completeSplice(site, plan, assignment, change, { completed, version: assignment.progress.version });
  };
  // Replaces the active plan with an approved revision. With a reason, completed splices are
  // carried over; without one, they are reset.
  const replace = (change: Change, carryReason?: string) => {
    const draft = createRevision(site, change, found(findActivePlan(site, m1.id)));
    approvePlan(site, change, draft, carryReason);
  };
  const done = (...days: [string, string?]) => {
    const { muffen, summary } = report(...days);
    return [
      summary.totalSplicesDoneInPeriod,
      ...muffen.map(({ doneInPeriod }) => doneInPeriod.spliceDetailsInPeriod),
    ];
  };
  splice(during);
  const made = done(day);
  expect(made).toMatchObject([1, [{ sourceCable: 'HK 1 Bahnhofstraße' }]]);

  // A splice that is carried over to a new plan still counts once. If the new plan resets it, its next completion
  // counts as new work.
  replace(later, 'Unverändert');
  expect(done(day)).toEqual(made);
  // Approving a plan isn't work at the Muffe, so on this day the total is 0 and no Muffe is
  // listed.
  replace(after);
  expect(done('2090-03-03')).toEqual([0]);
  splice(at('2090-03-04T10:00:00.000Z'));
  expect(done('2090-03-04')).toEqual(made);
  // Both completions join the same tubes, so a period that contains both still lists one splice.
  expect(done(day, '2090-03-04')).toEqual(made);

  // Neither reopening the splice nor withdrawing its plan changes the report of the earlier day.
  splice(at('2090-03-05T10:00:00.000Z'), false);
  withdrawPlan(site, found(findActivePlan(site, m1.id)), at('2090-03-06T10:00:00.000Z'), 1);
  expect(done(day)).toEqual(made);
});

it('reports 2,000 KVz in the order of their numbers within the time limit', () => {
  for (let number = 1000; number < 3000; number += 1) {
    // Each KVz needs its own deep copy, or all would share one checklist. KVz 7 is ticked only
    // after the loop, so the copies still have version 0.
    const { id, ...fields } = structuredClone(kvz());
    const added = { ...fields, id: randomUUID(), number: `KVz ${number}` };
    site.kvz.set(added.id, added);
    for (const code of ['PIPES', 'CABLE'] as const) {
      tickKvzItem(site, added, during, code, { completed: true, version: 0 });
    }
  }
  tickKvzItem(site, kvz(), during, 'PIPES', { completed: true, version: 0 });
  // Measures CPU time in microseconds, so the limit is two seconds and waiting for other processes
  // doesn't count.
  const started = process.cpuUsage();
  const numbers = report(day).kvz.map(({ number }) => number);
  expect(process.cpuUsage(started).user).toBeLessThan(2_000_000);
  expect(numbers).toHaveLength(2001);
  // Sorted as plain text, KVz 1000 would come before KVz 7.
  expect(numbers.slice(0, 2)).toEqual(['KVz 7', 'KVz 1000']);
});
