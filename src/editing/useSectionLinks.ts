import { useSearchParams } from 'react-router';
import type { WorkObjectKind } from '../core/contracts/work.ts';
import { objectPath } from '../core/display/objectPath.ts';

export interface SectionPlace {
  readonly projectId: string;
  readonly id: string;
}

/**
 * Returns a function that builds links between the sections of an object's page. If the user has chosen the
 * server's view instead of field work, the links keep it.
 */
export function useSectionLinks<Section extends string>(
  kind: WorkObjectKind,
  { projectId, id }: SectionPlace,
) {
  const [parameters] = useSearchParams();
  const hasOnlineDetails = parameters.get('onlineDetails') === '1';
  return (section: Section, wanted: Readonly<Record<string, string>> = {}): string => {
    const query = `${new URLSearchParams({ ...(hasOnlineDetails && { onlineDetails: '1' }), ...wanted })}`;
    const path = `${objectPath(projectId, kind, id)}/${section}`;
    return query === '' ? path : `${path}?${query}`;
  };
}
