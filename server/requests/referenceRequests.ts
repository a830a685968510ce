/*
 * Serves four administrator routes below a document: a quality report for one analysis, and
 * listing, adding and updating reference records. The list name in the path selects both the
 * records and the schema that a body must satisfy. Each handler resolves the document first or
 * checks against it, so a record or analysis of another document is answered like one that doesn't
 * exist. Changes are left to addReference and updateReference, and their results go through
 * referenceView.
 */
import {
  REFERENCE_INPUTS,
  REFERENCE_LISTS,
  type ReferenceList,
} from '../../src/core/contracts/referenceData.ts';
import { addReference, updateReference } from '../changes/changeReference.ts';
import { requireResult } from '../documents/analysisProgress.ts';
import { rateRecognition } from '../documents/rateRecognition.ts';
import { type ProjectCall, projectRequest } from '../http/request.ts';
import { found, Refusal } from '../Refusal.ts';
import { referenceView } from '../views/referenceView.ts';
import { pageOfViews, takePage } from '../views/takePage.ts';
import { documentOf } from './documentRequests.ts';

/**
 * This applies to reading as well as writing, so employees can't even list records. The size limit
 * is 65,536 bytes.
 */
const adminOnly = { adminOnly: true, maxBytes: 64 * 1024 } as const;

/** Reference data that users have read in a document by eye, and the quality of the recognition in comparison. */
export const referenceRequests = [
  projectRequest('GET /documents/:documentId/reference/quality', adminOnly, (call) => {
    const { project, query } = call;
    const run = found(project.analyses.get(query.get('jobId') ?? ''));
    if (run.documentId !== documentOf(call).id) throw new Refusal(404, 'NOT_FOUND');
    // The items are split off because only one page of them is sent. A page number that is
    // missing, zero or not numeric ends up as null, which means no limit to a page.
    const { items, ...report } = rateRecognition(project, requireResult(run), {
      objectType: query.get('objectType') || null,
      pageNumber: Number(query.get('pageNumber')) || null,
    });
    const kind = query.get('kind') || null;
    // Filtering comes after the rating, so asking for one kind shortens the item list but leaves
    // the scores unchanged.
    const asked = items.filter((item) => kind === null || item.kind === kind);
    return { ...report, ...takePage(query, asked) };
  }),

  projectRequest('GET /documents/:documentId/reference/:list', adminOnly, (call) => {
    const { store, project, query } = call;
    const [list, { id }] = [listOf(call), documentOf(call)];
    // A filter that is absent or empty lets every record pass. Otherwise the text must be equal:
    // page 1 is found by '1' but not by '01'.
    const isAsked = (name: string, value: unknown) => [null, '', String(value)].includes(query.get(name));
    const records = [...project.referenceData.values()].filter(
      (record) =>
        record.list === list &&
        record.documentId === id &&
        isAsked('objectType', record.objectType) &&
        isAsked('pageNumber', record.region.pageNumber) &&
        isAsked('status', record.status) &&
        isAsked('code', record.code) &&
        isAsked('jobId', record.jobId),
    );
    // The array is a fresh copy, so reversing it in place puts the latest additions first without
    // touching the project.
    return pageOfViews(query, records.reverse(), (record) => referenceView(store, record));
  }),

  projectRequest('POST /documents/:documentId/reference/:list', adminOnly, (call) => {
    const { store, project, read, change } = call;
    const list = listOf(call);
    // The list must be known before the body is read, since each list has its own schema.
    const input = read(REFERENCE_INPUTS[list]);
    return referenceView(store, addReference(project, documentOf(call), change(), list, input));
  }),

  projectRequest('PATCH /documents/:documentId/reference/:list/:recordId', adminOnly, (call) => {
    const { store, project, param, read, change } = call;
    const [list, document] = [listOf(call), documentOf(call)];
    const record = found(project.referenceData.get(param('recordId')));
    // The id alone would also find records of other documents or lists, so both parts of the path
    // are checked.
    if (record.documentId !== document.id || record.list !== list) throw new Refusal(404, 'NOT_FOUND');
    return referenceView(
      store,
      updateReference(project, document, record, change(), read(REFERENCE_INPUTS[list])),
    );
  }),
];

/**
 * Looking the name up, instead of casting it, refuses unknown lists and gives the result its
 * narrow type.
 */
function listOf({ param }: ProjectCall): ReferenceList {
  return found(REFERENCE_LISTS.find((list) => list === param('list')));
}
