/*
 * Shows a reference data record with its author id resolved to a user reference.
 */
import type { ReferenceRecord } from '../../src/core/contracts/referenceData.ts';
import type { ReferenceDataRecord } from '../records/documents.ts';
import type { Store } from '../Store.ts';
import { userRef } from './people.ts';

export function referenceView(store: Store, record: ReferenceDataRecord): ReferenceRecord {
  // Naming list and documentId here keeps them out of values, and so out of the result.
  const { list: _list, documentId: _documentId, authorId, ...values } = record;
  return { ...values, author: userRef(store, authorId) };
}
