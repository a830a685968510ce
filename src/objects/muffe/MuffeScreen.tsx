import { useParams, useSearchParams } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { ObjectPage } from '../ObjectPage.tsx';
import { MuffeOverview } from './MuffeOverview.tsx';
import { MuffeWork } from './MuffeWork.tsx';
import { askedMuffeSection, muffeSections } from './muffeSections.ts';
import { useMuffe } from './useMuffe.ts';

export function MuffeScreen({ user }: { readonly user: User }) {
  const { id: projectId = '', muffeId = '', section } = useParams();
  const [parameters] = useSearchParams();
  const query = useMuffe(projectId, muffeId);
  return (
    <ObjectPage
      query={query}
      sections={muffeSections}
      asked={askedMuffeSection(section, parameters.get('tab'))}
      role={user.role}
      overview={(muffe) => <MuffeOverview muffe={muffe} user={user} query={query} />}
      work={(muffe, shown) => <MuffeWork section={shown} muffe={muffe} user={user} />}
    />
  );
}
