/*
 * Turns stored imports into what the client receives, either one import in detail or a short
 * account of a past one. For the detailed view the items are reviewed, settled if the import was
 * applied, then filtered and cut to a page. The counts and safe keys come from the whole reviewed
 * list, so they stay the same whatever filter or page is asked for.
 */
import type {
  ApplicationItem,
  ImportApplication,
  PastApplication,
} from '../../src/core/contracts/importApplication.ts';
import { CONNECTION_KINDS } from '../../src/core/contracts/importApplication.ts';
import type { ApplicationRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { userRef } from '../views/people.ts';
import { takePage } from '../views/takePage.ts';
import { isUpdatable } from './findFaults.ts';
import { isStale } from './prepareApplication.ts';
import { type ReviewedItem, reviewItems } from './reviewItems.ts';

/** An import with one page of its items, filtered by the query parameters. */
export function applicationView(
  project: ProjectRecord,
  application: ApplicationRecord,
  query: URLSearchParams,
): ImportApplication {
  const { version, status, appliedAt, counts } = application;
  // Settling comes before filtering, so an applied import shows nothing under BLOCKED or SAFE and
  // its blocked count is 0.
  const reviewed = reviewItems(project, application).map((one) => (appliedAt === null ? one : settle(one)));
  // 'ALL' has no entry in filters, so it falls back to the function that lets every item pass.
  const isShown = filters[query.get('status') ?? 'ALL'] ?? (() => true);
  // An item must pass all three conditions. A missing or empty objectType is replaced by the
  // item's own type, which makes the comparison true.
  const shown = reviewed.filter(
    (one) =>
      isShown(one) &&
      isInSection(one, query.get('section')) &&
      (query.get('objectType') || one.item.objectType) === one.item.objectType,
  );
  const { items, total } = takePage(query, shown);
  // The choices are taken from the application and not from the page, so they also offer items
  // that the filter hides. Only items with the action SKIP are left out.
  return {
    application: { version, status, appliedAt, result: appliedAt === null ? null : { counts } },
    selectedCount: reviewed.filter(({ item }) => item.selected).length,
    blocked: reviewed.filter(({ isBlocked }) => isBlocked).length,
    stale: isStale(project, application),
    safeKeys: reviewed.filter(({ isSafe }) => isSafe).map(({ item }) => item.id),
    items: items.map(itemView),
    total,
    choices: application.items
      .filter(({ action }) => action !== 'SKIP')
      .map(({ id, objectType, fields }) => ({ key: id, kind: objectType, fields })),
  };
}

/**
 * After an import its items match the objects that they created, so matches are no reason to block them any more.
 */
function settle(one: ReviewedItem): ReviewedItem {
  // Returns a copy and keeps the dependencies, which remain true after the import.
  return { ...one, reasons: [], isBlocked: false, isSafe: false, candidates: [] };
}

export function pastApplicationView(
  store: Store,
  { id, createdAt, actorId, status, analysisId, attempts, documentName }: ApplicationRecord,
): PastApplication {
  return {
    ...{ id, createdAt, status },
    errors: attempts.map(({ at, userId, code }) => ({ at, actor: userRef(store, userId), code })),
    actor: userRef(store, actorId),
    jobId: analysisId,
    previewSnapshot: { document: documentName },
  };
}

/**
 * The keys are values of the query parameter 'status'.
 */
const filters: Readonly<Record<string, (one: ReviewedItem) => boolean>> = {
  SELECTED: ({ item }) => item.selected,
  BLOCKED: ({ isBlocked }) => isBlocked,
  SAFE: ({ isSafe }) => isSafe,
  CONFIRMED: ({ item }) => item.confirmed,
};

function isInSection({ item }: ReviewedItem, section: string | null): boolean {
  const isConnection = CONNECTION_KINDS.includes(item.objectType);
  if (section === 'CONNECTIONS') return isConnection;
  // Reached for any section but CONNECTIONS. OBJECTS keeps what is not a connection, while null
  // keeps everything.
  return section !== 'OBJECTS' || !isConnection;
}

function itemView({ item, reasons, candidates, dependencies }: ReviewedItem): ApplicationItem {
  const { id, objectType, targetType, fields, original, action, targetId } = item;
  const { confirmed, selected, recognitionCategory, sources } = item;
  return {
    ...{ id, objectType, targetType, fields, original, action, targetId },
    ...{ confirmed, selected, recognitionCategory },
    canUpdateDraft: isUpdatable(item),
    reasons: [...reasons],
    candidates: candidates.map(({ id: candidateId, fields: known, ownerLabel }) => {
      // The known fields are spread first, so that the candidate's own id and the checked address
      // replace fields of the same name.
      return { ...known, id: candidateId, address: textOf(known.address), ownerLabel };
    }),
    dependencies: [...dependencies],
    sources: [...sources],
  };
}

/**
 * Field values are untyped. Anything but text, such as a number or a missing address, becomes null
 * and is not converted.
 */
function textOf(value: unknown): string | null {
  return typeof value === 'string' ? value : null;
}
