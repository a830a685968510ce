import { test } from './crewTest.ts';
import { answerFaults } from './faults/answerFaults.ts';
import { entryFaults } from './faults/entryFaults.ts';
import { projectFaults } from './faults/projectFaults.ts';
import { tabFaults } from './faults/tabFaults.ts';
import { takenBackFaults } from './faults/takenBackFaults.ts';

const faults = [...entryFaults, ...answerFaults, ...takenBackFaults, ...projectFaults, ...tabFaults];
for (const { moment, fault, play } of faults) {
  test(`no entry is lost or duplicated: ${moment} | ${fault}`, { tag: '@offline' }, ({ crew }) => play(crew));
}
