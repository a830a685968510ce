import {
  APPLICATION_KINDS,
  type ApplicationKind,
  CONNECTION_KINDS,
} from '../../src/core/contracts/importApplication.ts';
import { plainName } from '../documents/isSameObject.ts';
import type { ApplicationItemRecord, ApplicationRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { ExistingObject } from './existingObjects.ts';
import { findFaults, listReferred, listSplicedTubes } from './findFaults.ts';
import { identityOf, matchesIn } from './findMatches.ts';
import { type FindReferred, referredIn, targetOf } from './findReferred.ts';

export interface ReviewedItem {
  readonly item: ApplicationItemRecord;
  /** Codes of all reasons that prevent the import, followed by the steps that remain after it. */
  readonly reasons: readonly string[];
  /** Whether the item is selected, but can't be imported as it is. */
  readonly isBlocked: boolean;
  /** Whether the item is complete and resembles nothing else, so that it can be confirmed together with others. */
  readonly isSafe: boolean;
  readonly candidates: readonly ExistingObject[];
  /** Ids of the planned objects that the item refers to. */
  readonly dependencies: readonly string[];
}

/** Kinds whose names are unique in the project or at their location. */
const namedKinds: readonly string[] = ['Pop', 'Schacht', 'Kvz', 'Muffe', 'Evs'];

/** Checks the items of an import against each other and against the project. */
export function reviewItems(project: ProjectRecord, application: ApplicationRecord): ReviewedItem[] {
  const { items } = application;
  const refer = referredIn(project, items);
  const findMatches = matchesIn(project, refer);
  const contradicted = listContradicted(project, application);
  const selected = items.filter((item) => item.selected);
  const isDoubled = findDoubles(items, refer);
  const isDoubledInSelection = findDoubles(selected, refer);
  const usable = new Set(selected.filter(({ confirmed }) => confirmed).map(({ id }) => id));
  const safe = new Set<string>();

  const review = (item: ApplicationItemRecord): ReviewedItem => {
    const { objectType, fields, action } = item;
    const isNew = action === 'CREATE';
    const isSplice = objectType === 'SpliceAssignment' || objectType === 'SpliceReserve';
    const matches = findMatches(objectType, fields);
    const isThere = namedKinds.includes(objectType) && matches.some(({ isSame }) => isSame);
    const dependencies = listReferred(item, refer).flatMap(({ referred }) => referred?.item?.id ?? []);
    const missing = isNew ? dependencies.filter((key) => !usable.has(key)) : [];
    const faults = findFaults(item, refer);
    if (isNew && isThere) faults.push('IMPORT_TARGET_REQUIRED');
    if (contradicted.has(plainName(fields.cableDesignation))) faults.push('IMPORT_SOURCE_CONTRADICTION');
    const isSafe =
      isNew &&
      !item.confirmed &&
      !CONNECTION_KINDS.includes(objectType) &&
      faults.length === 0 &&
      matches.length === 0 &&
      !isDoubled(item) &&
      missing.every((key) => safe.has(key));
    if (isSafe) safe.add(item.id);

    if (missing.length > 0) faults.push('IMPORT_DEPENDENCY_REQUIRED');
    if (item.selected && isDoubledInSelection(item)) {
      faults.push(isSplice ? 'IMPORT_ALLOCATION_CONFLICT' : 'IMPORT_DUPLICATE_SELECTION');
    }
    if (item.selected && !item.confirmed) faults.push('IMPORT_MANUAL_CONFIRMATION_REQUIRED');
    return {
      item,
      reasons: [...faults, ...listLaterSteps(item, refer)],
      isBlocked: item.selected && faults.length > 0,
      isSafe,
      candidates: matches.map(({ existing }) => existing),
      dependencies,
    };
  };

  // Review objects after those that they refer to, since `isSafe` depends on them.
  const reviewed = new Map(inOrder(items).map((item) => [item, review(item)]));
  return items.flatMap((item) => reviewed.get(item) ?? []);
}

/** Sorts items so that each kind follows the kinds that it depends on. */
export function inOrder(items: readonly ApplicationItemRecord[]): ApplicationItemRecord[] {
  return creationOrder.flatMap((kind) => items.filter(({ objectType }) => objectType === kind));
}

const creationOrder: readonly ApplicationKind[] = [
  ...APPLICATION_KINDS.filter((kind) => !CONNECTION_KINDS.includes(kind)),
  ...(['MicroductBundle', 'Microduct', 'CableConnection', 'CableContinuity'] as const),
  ...(['SpliceAssignment', 'SpliceReserve'] as const),
];

/** Returns a function that tells whether another item claims the same name, existing object or tube. */
function findDoubles(items: readonly ApplicationItemRecord[], refer: FindReferred) {
  const counts = new Map<string, number>();
  for (const claim of items.flatMap((item) => listClaims(item, refer))) {
    counts.set(claim, (counts.get(claim) ?? 0) + 1);
  }
  return (item: ApplicationItemRecord) =>
    listClaims(item, refer).some((claim) => (counts.get(claim) ?? 0) > 1);
}

function listClaims(item: ApplicationItemRecord, refer: FindReferred): string[] {
  const { id, objectType, fields, action } = item;
  if (action === 'SKIP') return [];
  if (targetOf(item) !== null) return [refer(id)?.key ?? id];
  if (objectType === 'SpliceAssignment' || objectType === 'SpliceReserve') {
    const owner = refer(fields.ownerKey)?.key;
    return listSplicedTubes(item, refer).map(({ cable, number }) => `${owner} ${cable.key} ${number}`);
  }
  const identity = identityOf(fields, refer);
  return identity === undefined ? [] : [`${objectType} ${identity}`];
}

/** Names of cables about which the lines of the document contradict each other, until a reviewer has decided. */
function listContradicted({ analyses }: ProjectRecord, { analysisId }: ApplicationRecord): Set<string> {
  const topology = analyses.get(analysisId)?.topology ?? [];
  const open = topology.filter(({ type, status }) => type === 'SOURCE_CONTRADICTION' && status === 'NEW');
  const names = open.map(({ fields }) => plainName(fields.cableDesignation));
  return new Set(names.filter((name) => name !== ''));
}

/** An import doesn't change splice plans. Its splices are proposed to them later, in planning. */
function listLaterSteps({ objectType, fields }: ApplicationItemRecord, refer: FindReferred): string[] {
  if (objectType !== 'SpliceAssignment') return [];
  const isAtPop = refer(fields.ownerKey)?.kind === 'Pop';
  return [isAtPop ? 'IMPORT_EVS_POSITION_REQUIRED' : 'IMPORT_PAIR_REVIEW_REQUIRED'];
}
