import { useParams, useSearchParams } from 'react-router';
import { ApiError } from '../../core/api/ApiError.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { openSection } from '../../editing/openSection.ts';
import { useShownRecord } from '../../editing/useShownRecord.ts';
import { KvzOverview } from './KvzOverview.tsx';
import { KvzWork } from './KvzWork.tsx';
import { askedKvzSection, kvzSections } from './kvzSections.ts';
import { useKvz } from './useKvz.ts';

/** The page of one street cabinet, from the server's records: an overview, or one section of the work there. */
export function KvzScreen({ user }: { readonly user: User }) {
  const { id: projectId = '', kvzId = '', section: routeSection } = useParams();
  const [parameters] = useSearchParams();
  const query = useKvz(projectId, kvzId);
  const kvz = useShownRecord(query);
  if (!kvz) return <QueryState query={query} />;

  const asked = askedKvzSection(routeSection, parameters.get('view'));
  if (asked === undefined) {
    return <KvzOverview kvz={kvz} user={user} query={query} />;
  }
  const section = openSection(kvzSections, asked, user.role);
  if (section instanceof ApiError) return <ErrorAlert error={section} />;
  return (
    <>
      <KvzWork section={section} kvz={kvz} user={user} />
      <QueryState query={query} />
    </>
  );
}
