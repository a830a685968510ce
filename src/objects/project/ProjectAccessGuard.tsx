import type { ReactNode } from 'react';
import { useParams } from 'react-router';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useShownRecord } from '../../editing/useShownRecord.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { useProject } from './useProject.ts';

/** A page of a project, until the user may no longer see that: it says so at once, not with its next visit. */
export function ProjectAccessGuard({ children }: { readonly children: ReactNode }) {
  const { id = '' } = useParams();
  const { localOnly } = useOfflineData();
  const query = useProject(id, !localOnly);
  const isShown = useShownRecord({ data: true, error: query.error });
  return isShown ? children : <QueryState query={query} />;
}
