import type { RezizTopic } from './queryKeys.ts';

/** Which "reziz" queries a write to this path makes stale. Without an answer it is all of them. */
export function staleRezizTopics(path: string): readonly RezizTopic[] | undefined {
  return topicsByPath.find(([pattern]) => pattern.test(path))?.[1];
}

// The first that matches counts: what POPs have of their own comes before what they share with closures.
const topicsByPath: readonly (readonly [RegExp, readonly RezizTopic[]])[] = [
  [
    /\/pop-splice-plans\/.*\/assignments(\/[^/]+)?$/,
    ['popPlan', 'popTasks', 'popTubes', 'popReserveTubes', 'evsPicker'],
  ],
  [/\/pop-splice-plans\/.*\/reserves(\/[^/]+)?$/, ['popPlan', 'popTubes', 'popReserveTubes']],
  [/\/pop-splice-plans\/.*\/cables\/[^/]+$/, ['popPlan', 'popTubes', 'popReserveTubes']],
  [/\/pop-splice-plans\/.*\/(approve|withdraw)$/, ['pop', 'popPlans', 'popPlan', 'popTasks', 'evs']],
  [/\/pop-splice-plans\/.*\/revisions$/, ['popPlans', 'popPlan']],
  [/\/pop-splice-plans\//, ['popPlan']],
  [/\/pops\/[^/]+\/splice-plans$/, ['popPlans']],
  [/\/pops\/[^/]+\/comments(\/[^/]+)?$/, ['popComments']],
  [/\/pops\/[^/]+\/cables$/, ['pop', 'popCables', 'popPlanCables', 'popPlan']],
  [/\/pops\/[^/]+\/evs(\/[^/]+)?$/, ['evsList', 'evsSelect', 'evs', 'evsPicker']],
  [/\/source-documents/, ['sourceDocs']],
  [/\/splice-assignments\//, ['plan', 'tasks', 'pop', 'popPlan', 'popTasks', 'evs']],
  [/\/splice-plans\/[^/]+\/(assignments|reserves)/, ['plan', 'tasks', 'freeTubes', 'reserveTubes']],
  [/\/splice-plans\/[^/]+\/cables/, ['plan', 'tasks', 'freeTubes', 'reserveTubes', 'planAvailableCables']],
  [/\/splice-plans\/[^/]+$/, ['plan']],
];
