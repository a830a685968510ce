import { useSearchParams } from 'react-router';
import type { KvzChecklistCode } from '../../core/contracts/enumerations.ts';
import type { KvzDetail } from '../../core/contracts/kvz.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import type { KvzSection } from './kvzSections.ts';

/** The ways between the sections of a cabinet. Whoever came for the server's records stays with them. */
export function useKvzLinks({ projectId, id }: Pick<KvzDetail, 'projectId' | 'id'>) {
  const [parameters] = useSearchParams();
  const hasOnlineDetails = parameters.get('onlineDetails') === '1';
  return (section: KvzSection, scope?: KvzChecklistCode): string => {
    const query = new URLSearchParams({
      ...(hasOnlineDetails && { onlineDetails: '1' }),
      ...(scope && { scope }),
    });
    const path = `${objectPath(projectId, 'Kvz', id)}/${section}`;
    return query.size === 0 ? path : `${path}?${query}`;
  };
}
