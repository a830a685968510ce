import type { User } from '../../core/contracts/accounts.ts';
import { KeepMounted } from '../../core/ui/KeepMounted.tsx';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { ConnectionRequiredNotice } from '../../offline/ui/ConnectionRequiredNotice.tsx';
import '../admin.css';
import { ColleagueList } from './ColleagueList.tsx';
import { EmployeeForm } from './EmployeeForm.tsx';
import { EmployeeList } from './EmployeeList.tsx';

/** The company's accounts. Administrators manage them, all other users see a list of their colleagues. */
export function EmployeesPanel({ user }: { readonly user: User }) {
  const { localOnly } = useOfflineData();
  return (
    <KeepMounted isAway={localOnly} notice={<ConnectionRequiredNotice />}>
      {user.role === 'ADMIN' ? (
        <div className="employees">
          <EmployeeForm />
          <EmployeeList />
        </div>
      ) : (
        <ColleagueList />
      )}
    </KeepMounted>
  );
}
