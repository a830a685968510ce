import { type Employee, type EmployeeUpdateInput, UserRole } from '../../core/contracts/accounts.ts';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { EmployeeEditor } from './EmployeeEditor.tsx';

interface Props {
  readonly employee: Employee;
  readonly onSaved: (change: EmployeeUpdateInput) => void;
  readonly isResetting: boolean;
  readonly onReset: () => void;
  readonly isBlocking: boolean;
  readonly onBlock: () => void;
}

export function EmployeeRow({ employee, onSaved, isResetting, onReset, isBlocking, onBlock }: Props) {
  const { t } = useTexts();
  const { name, login, email, role, blocked, mustChangePassword, projectCount, createdAt } = employee;
  const account = [
    login,
    email !== login && email,
    t(role === 'ADMIN' ? 'admin' : 'employee'),
    blocked && t('blocked'),
    mustChangePassword && t('companyAccounts.tempPasswordPending'),
  ];
  return (
    <li className="employee">
      <div className="grow">
        <b>{name}</b>
        <p className="soft">{account.filter(Boolean).join(' · ')}</p>
        <p className="soft">
          {t('projects')}: {projectCount} · {new Date(createdAt).toLocaleDateString()}
        </p>
      </div>
      <div className="actions">
        {role === 'EMPLOYEE' && (
          <RunButton disabled={isResetting} onClick={onReset}>
            {t('resetPassword')}
          </RunButton>
        )}
        <RunButton disabled={isBlocking} onClick={onBlock}>
          {t(blocked ? 'unblock' : 'block')}
        </RunButton>
        {isBlocking && <SavingNote />}
      </div>
      {/* An account with an unknown role can't be edited, since each change also sends the role. */}
      {UserRole.safeParse(role).success && <EmployeeEditor employee={employee} onSaved={onSaved} />}
    </li>
  );
}
