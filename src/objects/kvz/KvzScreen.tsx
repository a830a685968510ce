import { useParams, useSearchParams } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { ObjectPage } from '../ObjectPage.tsx';
import { KvzOverview } from './KvzOverview.tsx';
import { KvzWork } from './KvzWork.tsx';
import { askedKvzSection, kvzSections } from './kvzSections.ts';
import { useKvz } from './useKvz.ts';

export function KvzScreen({ user }: { readonly user: User }) {
  const { id: projectId = '', kvzId = '', section } = useParams();
  const [parameters] = useSearchParams();
  const query = useKvz(projectId, kvzId);
  return (
    <ObjectPage
      query={query}
      sections={kvzSections}
      asked={askedKvzSection(section, parameters.get('view'))}
      role={user.role}
      overview={(kvz) => <KvzOverview kvz={kvz} user={user} query={query} />}
      work={(kvz, shown) => <KvzWork section={shown} kvz={kvz} user={user} />}
    />
  );
}
