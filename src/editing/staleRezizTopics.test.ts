import { expect, it } from 'vitest';
import { staleRezizTopics } from './staleRezizTopics.ts';

const pop = '/projects/p/pop-splice-plans/n';
const muffe = '/projects/p/splice-plans/n';

it.each([
  ['/projects/p/splice-assignments/s/progress', 'plan tasks pop popPlan popTasks evs'],
  [`${muffe}/assignments`, 'plan tasks freeTubes reserveTubes'],
  [`${muffe}/reserves/r`, 'plan tasks freeTubes reserveTubes'],
  [`${muffe}/cables/c`, 'plan tasks freeTubes reserveTubes planAvailableCables'],
  [muffe, 'plan'],
  [`${pop}/assignments`, 'popPlan popTasks popTubes popReserveTubes evsPicker'],
  [`${pop}/assignments/a`, 'popPlan popTasks popTubes popReserveTubes evsPicker'],
  [`${pop}/reserves`, 'popPlan popTubes popReserveTubes'],
  [`${pop}/cables/c`, 'popPlan popTubes popReserveTubes'],
  [`${pop}/approve`, 'pop popPlans popPlan popTasks evs'],
  [`${pop}/revisions`, 'popPlans popPlan'],
  [`${pop}/validate`, 'popPlan'],
  ['/projects/p/pops/o/splice-plans', 'popPlans'],
  ['/projects/p/pops/o/comments/c', 'popComments'],
  ['/projects/p/pops/o/cables', 'pop popCables popPlanCables popPlan'],
  ['/projects/p/pops/o/evs/e', 'evsList evsSelect evs evsPicker'],
  ['/projects/p/source-documents', 'sourceDocs'],
  // Everything, for want of a narrower answer.
  [`${muffe}/approve`, undefined],
  ['/projects/p/muffen/m/splice-plans', undefined],
  ['/projects/p/pops', undefined],
  ['/projects/p/pops/o/evs/e/cassettes', undefined],
  ['/projects/p/cables/c/ends/A', undefined],
])('a write to %s refreshes %s', (path, topics) => {
  expect(staleRezizTopics(path)?.join(' ')).toBe(topics);
});
