/*
 * Works out a company's material stock: its cable drums, the meters left per reziz count, and its
 * cassettes. Drums are loaded and sorted once, and the totals per reziz count are derived from
 * that same list. Cassettes have no stored balance here; it's calculated from the receipts minus
 * what is installed in the cabinets and closures of the company's projects.
 */
import type { CableDrum, CassetteStock, MaterialsSummary } from '../../src/core/contracts/materials.ts';
import { naturalCompare } from '../../src/core/display/naturalCompare.ts';
import type { CompanyRecord } from '../records/people.ts';
import type { Store } from '../Store.ts';
import { companyProjects, drumsInStock, sumMeters } from './drumViews.ts';
import { userRef } from './people.ts';

/** The company's stock across all projects. The usages of one project are marked. */
export function stockView(store: Store, company: CompanyRecord, projectId: string | null): MaterialsSummary {
  // Equal statuses give a difference of 0, which is falsy, so the drum number decides. An EMPTY
  // drum (1) comes after an ACTIVE one (0) whatever their numbers are.
  const drums = drumsInStock(store, company, projectId).sort(
    (a, b) =>
      statusOrder.indexOf(a.status) - statusOrder.indexOf(b.status) ||
      naturalCompare(a.drumNumber, b.drumNumber),
  );
  return { drums, byRezizCount: countByReziz(drums), cassettes: cassetteStock(store, company) };
}

/**
 * The position in this list is the sorting rank, so changing the order here changes the order of
 * the drums.
 */
const statusOrder = ['ACTIVE', 'EMPTY', 'RETURNED'];

/** Counts only active drums, since empty and returned drums can't be laid any more. */
function countByReziz(drums: readonly CableDrum[]): MaterialsSummary['byRezizCount'] {
  const active = drums.filter(({ status }) => status === 'ACTIVE');
  // The set leaves one entry per reziz count. The compare function is needed because sort would
  // otherwise order numbers as text, with 12 before 4.
  const counts = [...new Set(active.map(({ rezizCount }) => rezizCount))].sort((a, b) => a - b);
  return counts.map((rezizCount) => {
    const alike = active.filter((drum) => drum.rezizCount === rezizCount);
    return {
      rezizCount,
      remainingMeters: sumMeters(alike.map(({ remainingMeters }) => remainingMeters)),
      activeDrumCount: alike.length,
      usedMeters: sumMeters(alike.map(({ usedMeters }) => usedMeters)),
    };
  });
}

function cassetteStock(store: Store, company: CompanyRecord): CassetteStock {
  // Projects without installed cassettes are dropped from the list. The sums below don't change by
  // this, because such projects would add 0.
  const usageByProject = companyProjects(store, company)
    .map((project) => {
      const kvzCassettes = sumInstalled(project.kvz);
      const muffeCassettes = sumInstalled(project.muffen);
      const totalProjectCassettes = kvzCassettes + muffeCassettes;
      return {
        projectId: project.id,
        projectName: project.name,
        kvzCassettes,
        muffeCassettes,
        totalProjectCassettes,
      };
    })
    .filter(({ totalProjectCassettes }) => totalProjectCassettes > 0);
  // Swapping a and b puts the newest receipt first.
  const receipts = [...company.cassetteReceipts.values()].sort((a, b) =>
    b.createdAt.localeCompare(a.createdAt),
  );
  const totalReceived = sum(receipts.map(({ quantity }) => quantity));
  const usedInKvz = sum(usageByProject.map(({ kvzCassettes }) => kvzCassettes));
  const usedInMuffen = sum(usageByProject.map(({ muffeCassettes }) => muffeCassettes));
  // The balance may go below zero: 100 received, 70 in cabinets and 45 in closures leave -15,
  // which is reported as overdrawn and not cut off at 0.
  const remainingCassettes = totalReceived - usedInKvz - usedInMuffen;
  return {
    totalReceived,
    usedInKvz,
    usedInMuffen,
    remainingCassettes,
    isOverdrawn: remainingCassettes < 0,
    usageByProject,
    receipts: receipts.map(({ createdById, ...receipt }) => ({
      ...receipt,
      createdBy: userRef(store, createdById),
    })),
  };
}

/**
 * Accepts cabinets and closures alike, since it needs nothing but installedCassettes. A place with
 * no number recorded yet counts as 0.
 */
function sumInstalled(places: ReadonlyMap<string, { installedCassettes: number | null }>): number {
  return sum([...places.values()].map(({ installedCassettes }) => installedCassettes ?? 0));
}

function sum(counts: readonly number[]): number {
  return counts.reduce((total, count) => total + count, 0);
}
