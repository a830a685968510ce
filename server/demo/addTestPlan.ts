import { addDocument } from '../changes/changeDocument.ts';
import { type PdfPage, placeLines, writePdf } from '../documents/writePdf.ts';
import { findDemoRecord } from '../findDemoRecord.ts';
import type { Store } from '../Store.ts';

/** For tests and benchmarks: adds a plan with these pages to Birkenpark. Returns the path of its screen. */
export function addTestPlan(store: Store, pages: readonly PdfPage[]): string {
  const project = findDemoRecord(store.records.projects, 'name', 'Birkenpark');
  const office = findDemoRecord(store.records.users, 'login', 'office');
  const bytes = writePdf(pages);
  const document = addDocument(
    project,
    store.changeBy(office),
    { title: 'Trassen', documentVersion: '1', originalName: 'Trassen.pdf' },
    { bytes, pages: pages.map(placeLines) },
  );
  store.files.write(project.id, document.id, bytes);
  return `/projects/${project.id}/documents/${document.id}`;
}
