import type { User } from '../../core/contracts/accounts.ts';
import { KeepMounted } from '../../core/ui/KeepMounted.tsx';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { CompanyStock } from './CompanyStock.tsx';
import { HeldStock } from './HeldStock.tsx';
import './stock.css';

/** The company's cable drums and splice cassettes, for all projects. */
export function MaterialsScreen({ user }: { readonly user: User }) {
  const { localOnly } = useOfflineData();
  return (
    <KeepMounted isAway={localOnly} notice={<HeldStock />}>
      <CompanyStock user={user} />
    </KeepMounted>
  );
}
