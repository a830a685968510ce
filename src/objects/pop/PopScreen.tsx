import { useParams, useSearchParams } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { ObjectPage } from '../ObjectPage.tsx';
import { PopOverview } from './PopOverview.tsx';
import { PopWork } from './PopWork.tsx';
import { askedPopSection, popSections } from './popSections.ts';
import { usePop } from './usePop.ts';

export function PopScreen({ user }: { readonly user: User }) {
  const { id: projectId = '', popId = '', section } = useParams();
  const [parameters] = useSearchParams();
  const query = usePop({ projectId, id: popId });
  return (
    <ObjectPage
      query={query}
      sections={popSections}
      asked={askedPopSection(section, parameters.get('tab'))}
      role={user.role}
      overview={(pop) => <PopOverview pop={pop} user={user} query={query} />}
      work={(pop, shown) => <PopWork section={shown} pop={pop} user={user} />}
    />
  );
}
