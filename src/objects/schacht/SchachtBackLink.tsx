import { BackLink } from '../../editing/BackLink.tsx';

/** Leads to the manholes of the project. */
export function SchachtBackLink({ projectId }: { readonly projectId: string }) {
  return <BackLink to={`/projects/${projectId}?tab=schachts`} label="backToProject" />;
}
