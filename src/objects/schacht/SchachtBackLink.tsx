import { BackLink } from '../../editing/BackLink.tsx';

/** Links to the project's list of manholes. */
export function SchachtBackLink({ projectId }: { readonly projectId: string }) {
  return <BackLink to={`/projects/${projectId}?tab=schachts`} label="backToProject" />;
}
