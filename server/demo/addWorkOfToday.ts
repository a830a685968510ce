/*
 * Records field work dated today on one cabinet, one closure and one POP of the demo site. The
 * objects are looked up by number or designation, and the POP needs an active plan with at least
 * one splice, so the network and its plans must be added before this runs.
 */
import { KvzChecklistCode } from '../../src/core/contracts/enumerations.ts';
import { countKvzCassettes, setKvzLabel, setKvzLength, tickKvzItem } from '../changes/changeKvz.ts';
import { tickMuffeItem } from '../changes/changeMuffe.ts';
import { completeSplice } from '../changes/changeSplice.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import { found } from '../Refusal.ts';
import { findActivePlan } from '../records/findPlan.ts';
import type { Demo } from './Demo.ts';

/**
 * Adds work for today's report: a finished cabinet, an unfinished closure and a POP. Yesterday's report stays
 * empty.
 */
export function addWorkOfToday({ site, by, crew1, crew2 }: Demo): void {
  const kvz = findDemoRecord(site.kvz, 'number', 'KVz 50');
  // Cassettes are recorded by number instead of a tick: countKvzCassettes below gets the planned
  // number as the installed one too, which leaves none open.
  for (const code of KvzChecklistCode.exclude(['CASSETTES']).options) {
    tickKvzItem(site, kvz, by(crew1, 0), code, { completed: true, version: 0 });
  }
  const { plannedCassettes } = kvz;
  const counts = { plannedCassettes, installedCassettes: plannedCassettes, version: 0 };
  countKvzCassettes(site, kvz, by(crew1, 0), counts);
  setKvzLength(site, kvz, by(crew1, 0), { cableLength: 84.5, version: 0 });
  setKvzLabel(site, kvz, by(crew1, 0), { cableLabelInstalled: true, version: 0 });

  const muffe = findDemoRecord(site.muffen, 'designation', 'M4');
  tickMuffeItem(site, muffe, by(crew1, 0), 'ENCLOSURE', { completed: true, version: 0 });

  const pop = findDemoRecord(site.pops, 'designation', 'PoP Aue');
  const plan = found(findActivePlan(site, pop.id));
  completeSplice(site, plan, found(plan.assignments[0]), by(crew2, 0), { completed: true, version: 0 });
}
