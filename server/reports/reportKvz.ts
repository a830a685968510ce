import type { ReportedKvz } from '../../src/core/contracts/periodReport.ts';
import { cablesAt } from '../records/cablesAt.ts';
import { nameCable } from '../records/nameCable.ts';
import type { KvzRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { measureCable } from '../views/cableView.ts';
import { kvzView } from '../views/kvzView.ts';
import { measuredCables, openAtCables, type WorkHere } from './measuredCables.ts';
import { hasBecome, newNumber, type ObjectWork } from './readWork.ts';

export function reportKvz(store: Store, project: ProjectRecord, kvz: KvzRecord, here: WorkHere): ReportedKvz {
  const { work } = here;
  const { status, issues } = kvzView(store, project, kvz);
  const { installedCassettes, plannedCassettes } = kvz;
  const installedThen = newNumber(work, 'installedCassettes');
  const ownLength = newNumber(work, 'cableLength');
  const open = kvz.checklist.filter(({ completed }) => !completed);
  return {
    id: kvz.id,
    number: kvz.number,
    address: kvz.address,
    status,
    lastActivityAt: work.lastActivityAt,
    doneInPeriod: {
      checklistCompletedCodes: kvz.checklist
        .map(({ code }) => code)
        .filter((code) => (code === 'CASSETTES' ? areCassettesDone(work) : hasBecome(work, code, true))),
      cassettesUpdated: installedThen !== undefined,
      installedCassettes: installedThen ?? installedCassettes,
      plannedCassettes: cassettesOf(work, 'after')?.planned ?? plannedCassettes,
      cablesMeasured: measuredCables(
        here,
        // The cabinet's own, while it has no cable with a name.
        ownLength === undefined ? [] : [{ cableId: kvz.id, cableName: '', lengthMeters: ownLength }],
      ),
      photosAdded: work.photosAdded,
      commentsAdded: work.commentsAdded,
    },
    remainingWork: {
      isFullyCompleted: status === 'COMPLETED',
      checklistCompleted: kvz.checklist.length - open.length,
      checklistTotal: kvz.checklist.length,
      remainingChecklistItems: open.map(({ code }) => code),
      remainingCassettes: Math.max(0, plannedCassettes - installedCassettes),
      installedCassettes,
      plannedCassettes,
      ...openAtCables(unmeasuredCables(project, kvz), issues),
    },
  };
}

/** The cabinet's own length is asked for only while no cable ends at it. */
function unmeasuredCables(project: ProjectRecord, kvz: KvzRecord): string[] {
  const cables = cablesAt(project, kvz.id);
  if (cables.length === 0) return kvz.cableLength === null ? [''] : [];
  return cables.filter((cable) => measureCable(cable) === null).map(nameCable);
}

/** That item isn't ticked: it is done while all planned cassettes are installed. */
function areCassettesDone(work: ObjectWork): boolean {
  const [before, after] = [cassettesOf(work, 'before'), cassettesOf(work, 'after')];
  return after !== undefined && isComplete(after) && !isComplete(before);
}

interface Cassettes {
  readonly installed: number;
  readonly planned: number;
}

function cassettesOf({ values }: ObjectWork, when: 'before' | 'after'): Cassettes | undefined {
  const [installed, planned] = [values.get('installedCassettes'), values.get('plannedCassettes')];
  return installed && planned && { installed: Number(installed[when]), planned: Number(planned[when]) };
}

function isComplete(cassettes: Cassettes | undefined): boolean {
  return cassettes !== undefined && cassettes.installed === cassettes.planned && cassettes.planned !== 0;
}
