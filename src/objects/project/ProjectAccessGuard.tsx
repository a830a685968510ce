import type { ReactNode } from 'react';
import { useParams } from 'react-router';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useShownRecord } from '../../editing/useShownRecord.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { useProject } from './useProject.ts';

/** Replaces a page of a project with an error as soon as the user loses access to the project. */
export function ProjectAccessGuard({ children }: { readonly children: ReactNode }) {
  const { id = '' } = useParams();
  const { localOnly } = useOfflineData();
  const query = useProject(id, !localOnly);
  const isShown = useShownRecord({ data: true, error: query.error });
  return isShown ? children : <QueryState query={query} />;
}
