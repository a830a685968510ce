/*
 * Applies the latest analysis of the planning project's primary document as an import application,
 * then changes some of its items in two calls. Items are looked up by the name that `nameOf`
 * derives from their fields, so the names passed here must match the labels on the analysed plan.
 */
import type { ApplicationItemsInput } from '../../src/core/contracts/importApplication.ts';
import { changeItems } from '../document-imports/changeItems.ts';
import { nameOf } from '../document-imports/nameOf.ts';
import { prepareApplication } from '../document-imports/prepareApplication.ts';
import { found } from '../Refusal.ts';
import type { Demo } from './Demo.ts';

/**
 * Starts an import of the large plan of Birkenpark. Some objects are confirmed, and a cable is selected about which
 * the plan contradicts itself.
 */
export function addImportReview({ planning: project, by, office }: Demo): void {
  const document = found([...project.documents.values()].find(({ isPrimary }) => isPrimary));
  // A document can have several analyses; `findLast` takes the one added last, since a Map keeps
  // insertion order.
  const run = found([...project.analyses.values()].findLast(({ documentId }) => documentId === document.id));
  const application = prepareApplication(project, document, run, by(office, 3));
  const decide = (
    names: readonly string[],
    decision: Pick<ApplicationItemsInput, 'selected' | 'confirmed'>,
  ) => {
    const ids = names.map(
      (name) => found(application.items.find(({ fields }) => nameOf(fields) === name)).id,
    );
    // Read anew on each call, so the second call passes the version that the first one left
    // behind.
    const { version } = application;
    changeItems(project, application, by(office, 3), {
      version,
      ids,
      reason: 'Am Plan geprüft.',
      ...decision,
    });
  };
  decide(['PoP Nord', 'S40'], { selected: true, confirmed: true });
  decide(['VK 11'], { selected: true });
}
