/*
 * Provides typed base objects that tests spread and change in just the fields they are about. The
 * `id`, the time and the zero counts are shared by all of them, so a test that lists two objects
 * of one kind has to give them different ids.
 */
import type {
  PeriodReport,
  ReportedKvz,
  ReportedMuffe,
  ReportedPop,
} from '../../core/contracts/periodReport.ts';

// Objects for tests, without work in the period and without remaining work.
const id = '3f1c9a52-0000-4000-8000-1234567890ab';
/**
 * Late evening in UTC, but already 00:30 on 3 March in Berlin, so the time zone decides which day
 * is displayed.
 */
const lastActivityAt = '2026-03-02T23:30:00Z';
const notes = { photosAdded: 0, commentsAdded: 0 };
/**
 * Spreading copies the reference to this array, not the array itself. Tests should replace it
 * instead of changing it.
 */
const missing = { cablesMissingLengthCount: 0, cablesMissingLength: [] };

/**
 * Four of six cassettes are open, yet `isFullyCompleted` is true, which suppresses the remaining
 * lines. Setting that one flag to false is enough to make them appear.
 */
export const idleKvz: ReportedKvz = {
  id,
  number: 'KVz 7',
  address: 'Erlenweg 1',
  status: 'IN_PROGRESS',
  lastActivityAt,
  doneInPeriod: {
    checklistCompletedCodes: [],
    cassettesUpdated: false,
    installedCassettes: 2,
    plannedCassettes: 6,
    cablesMeasured: [],
    ...notes,
  },
  remainingWork: {
    isFullyCompleted: true,
    checklistCompleted: 5,
    checklistTotal: 6,
    remainingChecklistItems: [],
    remainingCassettes: 4,
    installedCassettes: 2,
    plannedCassettes: 6,
    ...missing,
  },
};

/**
 * The splice numbers agree with each other: 12 in total minus 9 completed leaves 3.
 */
export const idleMuffe: ReportedMuffe = {
  id,
  designation: 'M1',
  address: '',
  status: 'COMPLETED',
  lastActivityAt,
  doneInPeriod: {
    splicesCompletedInPeriod: 0,
    spliceDetailsInPeriod: [],
    checklistCompletedInPeriod: [],
    installedCassettes: null,
    cassettesUpdatedInPeriod: false,
    cablesMeasuredInPeriod: [],
    ...notes,
  },
  remainingWork: {
    isFullyCompleted: true,
    splicesRemaining: 3,
    splicesCompletedTotal: 9,
    splicesTotal: 12,
    remainingDirections: [],
    remainingChecklistItems: [],
    ...missing,
  },
};

export const idlePop: ReportedPop = {
  id,
  designation: 'PoP Nord',
  physicalType: 'MFG',
  address: 'Hafenstraße 2',
  lastActivityAt,
  completedWorkOnly: {
    installationCompletedInPeriod: false,
    installationCompleted: false,
    splicesCompletedInPeriod: 0,
    evsSpliceDetailsInPeriod: [],
    cablesMeasuredInPeriod: [],
    ...notes,
  },
};

/**
 * The three active counts follow from the lists, so a report without objects counts as one without
 * activity. The totals for splices and meters are fixed, whatever is passed.
 */
export function reportOf(objects: Partial<Pick<PeriodReport, 'kvz' | 'muffen' | 'pops'>>): PeriodReport {
  const { kvz = [], muffen = [], pops = [] } = objects;
  return {
    projectName: 'Auenviertel',
    summary: {
      activeKvzCount: kvz.length,
      activeMuffeCount: muffen.length,
      activePopCount: pops.length,
      totalSplicesDoneInPeriod: 12,
      totalCableMetersInPeriod: 100.2,
    },
    kvz,
    muffen,
    pops,
  };
}
