import { formatBerlinDate } from '../../src/core/display/berlinDay.ts';
import type { Records } from '../Store.ts';
import type { StoredFiles } from '../StoredFiles.ts';
import { addAnalyses } from './addAnalyses.ts';
import { addBundles } from './addBundles.ts';
import { addCabinets } from './addCabinets.ts';
import { addCables } from './addCables.ts';
import { addClosures } from './addClosures.ts';
import { addCloud } from './addCloud.ts';
import { addComments } from './addComments.ts';
import { addCorrections } from './addCorrections.ts';
import { addDrums } from './addDrums.ts';
import { addExtension } from './addExtension.ts';
import { addFieldWork } from './addFieldWork.ts';
import { addImportDrafts } from './addImportDrafts.ts';
import { addImportReview } from './addImportReview.ts';
import { addImportWarnings } from './addImportWarnings.ts';
import { addLargeClosure } from './addLargeClosure.ts';
import { addPeople } from './addPeople.ts';
import { addPhotos } from './addPhotos.ts';
import { addPlanSuggestions } from './addPlanSuggestions.ts';
import { addPlans } from './addPlans.ts';
import { addPops } from './addPops.ts';
import { addProjects } from './addProjects.ts';
import { addProposals } from './addProposals.ts';
import { addReferenceData } from './addReferenceData.ts';
import { addSignalPaths } from './addSignalPaths.ts';
import { addSources } from './addSources.ts';
import { addSplicePlans } from './addSplicePlans.ts';
import { addStock } from './addStock.ts';
import { addTechnicalChange } from './addTechnicalChange.ts';
import { addWorkOfToday } from './addWorkOfToday.ts';
import type { ChangeBy, Demo } from './Demo.ts';
import { fillPlanningProject } from './fillPlanningProject.ts';

/** Each family of records has a file of its own, and comes after those that it builds on. */
const families: readonly ((demo: Demo) => void)[] = [
  addDrums,
  addPops,
  addClosures,
  addCabinets,
  addCables,
  addBundles,
  addSplicePlans,
  addFieldWork,
  addWorkOfToday,
  addComments,
  addPhotos,
  addImportWarnings,
  fillPlanningProject,
  addLargeClosure,
  addTechnicalChange,
  addSources,
  addProposals,
  addCorrections,
  addPlans,
  addPlanSuggestions,
  addSignalPaths,
  addExtension,
  addAnalyses,
  addReferenceData,
  addImportReview,
  addImportDrafts,
  addCloud,
  addStock,
];

const day = 24 * 60 * 60_000;

/** A company with its people and projects, and a second one beside it. The ids are the same every time. */
export function makeDemoRecords(passwordHash: string, files: StoredFiles): Records {
  const records: Records = {
    companies: new Map(),
    users: new Map(),
    sessions: new Map(),
    projects: new Map(),
    imports: new Map(),
    answeredRequests: new Map(),
  };
  const now = Date.now();
  let count = 0;
  // The same at every start, and as apart in their first digits as random ones: cables are marked by these.
  const newId = () => {
    count += 1;
    const digits = (Math.imul(count, 0x9e3779b1) >>> 0).toString(16).padStart(8, '0');
    return `${digits}-de00-4000-8000-${count.toString().padStart(12, '0')}`;
  };
  // Each change is a little later than the one before it.
  const daysAgo = (days: number) => {
    const time = now - days * day - 60_000 + count;
    // Shortly after midnight, a minute ago was yesterday.
    const isTooEarly = days === 0 && formatBerlinDate(time) !== formatBerlinDate(now);
    return { at: new Date(isTooEarly ? now : time).toISOString(), newId };
  };
  const by: ChangeBy = (user, days) => ({ userId: user.id, ...daysAgo(days) });

  const people = addPeople(records, passwordHash, daysAgo);
  const demo: Demo = { records, files, by, ...people, ...addProjects(records, by, people) };
  for (const addFamily of families) addFamily(demo);
  for (const project of records.projects.values()) {
    project.activity.sort((a, b) => a.createdAt.localeCompare(b.createdAt));
    const comments = [...project.comments].sort(([, a], [, b]) => a.createdAt.localeCompare(b.createdAt));
    project.comments.clear();
    for (const [id, comment] of comments) project.comments.set(id, comment);
  }
  return records;
}
