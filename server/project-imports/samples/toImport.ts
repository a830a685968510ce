/*
 * Wraps a concept in an import under review, with constant ids and times so that results are
 * repeatable. The version is one more than the number of changes: two changes give version 3.
 */
import type { ImportChange } from '../../records/projectImports.ts';
import type { FullImport } from '../modelOf.ts';
import { type Concept, toWorkbook } from './Concept.ts';

/** Returns a stored import of the concept with the given changes. */
export function toImport(concept: Concept, changes: ImportChange[] = []): FullImport {
  return {
    id: 'import-1',
    companyId: 'company-1',
    createdAt: '2026-05-04T08:00:00.000Z',
    createdById: 'user-1',
    updatedAt: '2026-05-04T08:00:00.000Z',
    version: 1 + changes.length,
    source: toWorkbook(concept),
    changes,
    status: 'REVIEW',
    approval: null,
    applied: null,
    failureReason: null,
  };
}
