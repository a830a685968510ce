/*
 * Runs the steps of an import in the order a reviewer would: prepare, confirm and select all
 * items, preview, apply.
 */
import type { Change } from '../Change.ts';
import type { AnalysisRecord, ApplicationRecord, DocumentRecord } from '../records/documents.ts';
import type { ProjectRecord } from '../records/project.ts';
import { applyApplication, previewApplication } from './applyApplication.ts';
import { changeItems } from './changeItems.ts';
import { prepareApplication } from './prepareApplication.ts';

/** For tests and the demo: imports a whole document like a reviewer who accepts everything. */
export function importAll(
  project: ProjectRecord,
  { document, analysis }: { readonly document: DocumentRecord; readonly analysis: AnalysisRecord },
  change: Change,
): ApplicationRecord {
  const application = prepareApplication(project, document, analysis, change);
  const ids = application.items.map(({ id }) => id);
  // Read before the decision, which has to name the version it is based on.
  const { version } = application;
  changeItems(project, application, change, {
    version,
    ids,
    reason: 'Geprüft',
    confirmed: true,
    selected: true,
  });
  // `changeItems` has moved the version on, so it is read again here. Reusing the `version` from
  // above would pass an outdated one.
  const preview = previewApplication(project, application, change, application.version);
  return applyApplication(project, application, change, preview);
}
