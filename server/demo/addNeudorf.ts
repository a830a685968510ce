/*
 * Turns a number of days per project into a state of progress. `planNetwork` creates the POP,
 * cables and plan at once, and returns the crew's work as a list of functions that have not run
 * yet. `addNeudorf` then runs as many of them as days have passed, each with a change dated one
 * day after the one before. The projects and their cabinets must exist beforehand; `addProjects`
 * creates them from the same table of names.
 */
import { OfflineKvzChecklistCode } from '../../src/core/contracts/enumerations.ts';
import type { Change } from '../Change.ts';
import { changeCableEnd } from '../changes/changeCableEnd.ts';
import { countKvzCassettes, tickKvzItem } from '../changes/changeKvz.ts';
import { setPopInstallation } from '../changes/changePop.ts';
import { completeSplice } from '../changes/changeSplice.ts';
import { createCable } from '../changes/createCable.ts';
import { createEvs, createPop } from '../changes/createPop.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Records } from '../Store.ts';
import { addPlan } from './addPlan.ts';
import type { Demo } from './Demo.ts';
import { placeInProject } from './placeOnMap.ts';

/** The projects in Neudorf, each with the number of days since its crew began. The work takes 17 days. */
export const daysByProject = {
  Akazienhof: 16,
  Altmarkt: 26,
  Bergsiedlung: 11,
  Brunnenfeld: 15,
  Eichenhain: 4,
  Finkenschlag: 13,
  Heidehof: 31,
  'Hohe Warte': 7,
  Kapellenberg: 0,
  Klosterhof: 14,
  Lerchenfeld: 9,
  Marienhöhe: 19,
  'Neue Mühle': 2,
  Oberdorf: 40,
  Rosenhügel: 10,
  Sandkamp: 0,
  Schäferwiese: 12,
  Tannenhof: 5,
  Unterdorf: 17,
  Weinberg: 1,
};

/** Connects the cabinets in Neudorf to POPs, and adds the crews' work: one task a day, until all are done. */
export function addNeudorf({ records, by, office, crew1, crew2 }: Demo): void {
  for (const [name, days] of Object.entries(daysByProject)) {
    const project = findDemoRecord(records.projects, 'name', name);
    // Where work has only just begun, the splice plan is still a draft.
    const tasks = planNetwork(records, project, by(office, 60), days > 5 ? 'APPROVED' : 'DRAFT');
    const crew = days % 2 === 0 ? crew1 : crew2;
    // The first task is dated `days - 1` days ago. With 4 days, four tasks run, dated 3, 2, 1 and
    // 0 days ago. With 40 days, `slice` returns all 17 tasks, dated 39 to 23 days ago; with 0 it
    // returns none.
    for (const [index, complete] of tasks.slice(0, days).entries()) complete(by(crew, days - 1 - index));
  }
}

/** Returns the crew's tasks in their order, each as a function that completes it. */
function planNetwork(
  records: Records,
  project: ProjectRecord,
  planning: Change,
  status: 'APPROVED' | 'DRAFT',
) {
  // The order matters, because a prefix of this list is what gets done: cabinets first, then the
  // POP, then the splices. A project with 15 days has just finished its POP, and one with 16 has
  // completed one of its two splices. Splices are thus reached only where the plan is approved.
  const tasks: ((change: Change) => void)[] = [];
  // Shared by checklist items, the POP installation and splices. Each of them is completed once,
  // from its initial version 0.
  const done = { completed: true, version: 0 };
  const pop = createPop(project, planning, {
    designation: `PoP ${project.name}`,
    address: `${project.name} 3`,
    note: null,
    ...placeInProject(records, project, 3),
  });
  const evs = createEvs(project, planning, pop.id, { number: 1, note: null });

  // The cabinets hold places 1 and 2, and the POP place 3.
  for (const kvz of project.kvz.values()) {
    // Counts the cables made so far, so the first is HK 1 and the second HK 2.
    const name = `HK ${project.cables.size + 1}`;
    const cable = createCable(project, planning, {
      a: { kind: 'Pop', id: pop.id },
      b: { kind: 'Kvz', id: kvz.id },
      lineIdentifier: name,
      construction: { rezizCount: 24, fibersPerTube: 12 },
      fields: { cableDesignation: name, origin: 'POP' },
    });
    cable.kvzPlan = { activeGroups: [1], version: 0 };
    const { plannedCassettes } = kvz;
    const counts = { plannedCassettes, installedCassettes: plannedCassettes, version: 0 };
    for (const code of OfflineKvzChecklistCode.options) {
      tasks.push((change) => tickKvzItem(project, kvz, change, code, done));
    }
    tasks.push((change) => countKvzCassettes(project, kvz, change, counts));
    tasks.push((change) => {
      for (const [index, end] of cable.ends.entries()) {
        // The two ends get markers 20 and 165.
        const fields = { marker: 20 + 145 * index, physicalLabelInstalled: true, version: 0 };
        changeCableEnd(project, cable, end, change, fields);
      }
    });
  }

  const cables = [...project.cables.values()];
  // Must follow the loop, since `addPlan` records the cables known at the POP when the plan is
  // made. Tube 1 of each cable is spliced; in an approved plan the other tubes become reserves.
  const plan = addPlan(project, planning, {
    owner: { kind: 'Pop', id: pop.id },
    status,
    cables: cables.map((cable) => [cable, null]),
    splices: cables.map((cable, index) => ({
      source: [cable, 1],
      position: [evs, 1, index === 0 ? 'A' : 'B'],
    })),
  });
  tasks.push((change) => setPopInstallation(project, pop, change, done));
  for (const splice of plan.assignments) {
    tasks.push((change) => completeSplice(project, plan, splice, change, done));
  }
  return tasks;
}
