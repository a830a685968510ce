import { test } from './crewTest.ts';
import { answerFaults } from './faults/answerFaults.ts';
import { entryFaults } from './faults/entryFaults.ts';
import { projectFaults } from './faults/projectFaults.ts';
import { tabFaults } from './faults/tabFaults.ts';

for (const { moment, fault, play } of [...entryFaults, ...answerFaults, ...projectFaults, ...tabFaults]) {
  test(`${moment} | ${fault}`, { tag: '@offline' }, ({ crew }) => play(crew));
}
