import type { ReportedKvz } from '../src/core/contracts/periodReport.ts';

const codes = ['PIPES', 'GAS_STOPS', 'CABLE', 'CASSETTES', 'END_CAPS', 'CABLE_PREPARATION'];

/** Report data for cabinets at which a crew did about half of the work in the reported period. */
export function listBusyKvzs(count: number): ReportedKvz[] {
  return Array.from({ length: count }, (_, index) => {
    const done = index % codes.length;
    const cassettes = { installedCassettes: done, plannedCassettes: 12 };
    const cableName = `VK ${index + 1} Lindenallee`;
    return {
      id: `3f1c9a52-0000-4000-8000-${String(index).padStart(12, '0')}`,
      number: `KVz ${index + 1}`,
      address: `Lindenallee ${index + 1}`,
      status: 'IN_PROGRESS',
      lastActivityAt: new Date(Date.UTC(2026, 2, 1 + (index % 28), 12)).toISOString(),
      doneInPeriod: {
        checklistCompletedCodes: codes.slice(0, done),
        cassettesUpdated: true,
        ...cassettes,
        cablesMeasured: [{ cableId: crypto.randomUUID(), cableName, lengthMeters: 84.5 + index }],
        photosAdded: 3,
        commentsAdded: 1,
      },
      remainingWork: {
        isFullyCompleted: false,
        checklistCompleted: done,
        checklistTotal: codes.length,
        remainingChecklistItems: codes.slice(done),
        remainingCassettes: 12 - done,
        ...cassettes,
        cablesMissingLengthCount: 1,
        cablesMissingLength: [{ cableName }],
      },
    };
  });
}
