/*
 * Builds all demo records in memory. People and projects come first, then a list of functions runs
 * in order, each adding its part to the same shared records. They get ids from one counter and
 * times reckoned back from one start time, so ids repeat from run to run while dates stay recent.
 * Since the functions write at mixed dates, activity and comments are put in order of time at the
 * end.
 */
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
import { addDrums, addLaterDrums } from './addDrums.ts';
import { addExtension } from './addExtension.ts';
import { addFieldWork } from './addFieldWork.ts';
import { addImportDrafts } from './addImportDrafts.ts';
import { addImportReview } from './addImportReview.ts';
import { addImportWarnings } from './addImportWarnings.ts';
import { addLargeClosure } from './addLargeClosure.ts';
import { addNeudorf } from './addNeudorf.ts';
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

/** The functions that add the demo data. Each comes after those whose records it needs. */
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
  addNeudorf,
  addLaterDrums,
];

/**
 * A day in milliseconds.
 */
const day = 24 * 60 * 60_000;

/** Creates a company with its users and projects, and a second company. The ids are the same every time. */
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
  // The same ids at every start. Their first digits vary as in random ids, since cable marks are made from them.
  const newId = () => {
    count += 1;
    // Multiplying by an odd number modulo 2^32 gives each count different digits: 1 becomes
    // 9e3779b1 and 2 becomes 3c6ef362. The unsigned shift prevents a minus sign, and the padding
    // keeps eight digits.
    const digits = (Math.imul(count, 0x9e3779b1) >>> 0).toString(16).padStart(8, '0');
    return `${digits}-de00-4000-8000-${count.toString().padStart(12, '0')}`;
  };
  // `count` keeps successive changes in order.
  const daysAgo = (days: number) => {
    // Each id made so far adds a millisecond. The minute taken off keeps today's times in the past
    // as long as fewer than 60,000 ids have been made.
    const time = now - days * day - 60_000 + count;
    // Shortly after midnight, a minute ago would be yesterday.
    const isTooEarly = days === 0 && formatBerlinDate(time) !== formatBerlinDate(now);
    return { at: new Date(isTooEarly ? now : time).toISOString(), newId };
  };
  const by: ChangeBy = (user, days) => ({ userId: user.id, ...daysAgo(days) });

  // People get daysAgo instead of by, since by needs a user who already exists.
  const people = addPeople(records, passwordHash, daysAgo);
  const demo: Demo = { records, files, by, ...people, ...addProjects(records, by, people) };
  for (const addFamily of families) addFamily(demo);
  for (const project of records.projects.values()) {
    // ISO times in UTC sort as text in order of time. Entries with equal times keep the order in
    // which they were added.
    project.activity.sort((a, b) => a.createdAt.localeCompare(b.createdAt));
    const comments = [...project.comments].sort(([, a], [, b]) => a.createdAt.localeCompare(b.createdAt));
    // A Map keeps the order of insertion, so sorting it means emptying and refilling it. The
    // sorted entries were copied to an array before.
    project.comments.clear();
    for (const [id, comment] of comments) project.comments.set(id, comment);
  }
  return records;
}
