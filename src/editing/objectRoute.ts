import { objectPath } from '../core/display/objectPath.ts';

/** A reference to a record, as sent in lists, plans and the history. */
interface ObjectReference {
  readonly kind?: string | null;
  readonly entityType?: string | null;
  readonly id?: string | null;
  readonly entityId?: string | null;
  readonly popId?: string | null;
  readonly muffeId?: string | null;
  readonly bundleId?: string | null;
  /** Only set if the record belongs to a document. */
  readonly documentId?: string | null | undefined;
}

/** Returns the path of the page that shows an object; that of the project if there is no such page. */
export function objectRoute(projectId: string, reference: ObjectReference): string {
  const project = `/projects/${projectId}`;
  const kind = reference.kind ?? reference.entityType;
  const id = reference.id ?? reference.entityId;
  const { popId, muffeId, bundleId, documentId } = reference;
  if (!id) return project;

  switch (kind) {
    case 'Kvz':
    case 'Muffe':
    case 'Pop':
      return objectPath(projectId, kind, id);
    case 'Schacht':
      return `${project}/schachts/${id}`;
    case 'CableConnection':
      return `${project}/cables/${id}`;
    case 'MicroductBundle':
      return `${project}/bundles/${id}`;
    case 'Microduct':
      return bundleId ? `${project}/bundles/${bundleId}` : project;
    case 'Evs':
      return popId ? `${project}/pops/${popId}/evs/${id}` : project;
    case 'SplicePlan':
      if (popId) return `${objectPath(projectId, 'Pop', popId)}?tab=plan&plan=${id}`;
      return muffeId ? `${objectPath(projectId, 'Muffe', muffeId)}?tab=splice&plan=${id}` : project;
    case 'SourceDocument':
    case 'DocumentRegion':
    case 'ImportEntry':
      return documentId ? `${project}/documents/${documentId}` : project;
    default:
      return project;
  }
}
