import { UserPlus } from 'lucide-react';
import { useState } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import type { ProjectMember } from '../../core/contracts/projects.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { LoadingIndicator } from '../../core/ui/LoadingIndicator.tsx';
import { Pagination } from '../../core/ui/Pagination.tsx';
import { queryKeys } from '../../editing/queryKeys.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useUserList } from './useUserList.ts';

interface Props {
  readonly isBusy: boolean;
  readonly onAdd: (user: ProjectMember) => void;
}

/** Picks one of the company's employees. */
export function MemberChoice({ isBusy, onAdd }: Props) {
  const { t } = useTexts();
  const [page, setPage] = useState(1);
  const [chosen, setChosen] = useState<ProjectMember>();
  const users = useUserList(queryKeys.users(page), apiPath`/users`, page);
  if (!users.data) return users.error ? <ErrorAlert error={users.error} /> : <LoadingIndicator />;

  const employees = users.data.items.filter(({ role }) => role === 'EMPLOYEE');
  // Whoever is chosen stays in sight on every page: nobody is given access unseen.
  const isListed = employees.some(({ id }) => id === chosen?.id);
  const offered = chosen && !isListed ? [chosen, ...employees] : employees;

  return (
    <>
      <label>
        {t('assignEmployee')}
        <select
          value={chosen?.id ?? ''}
          onChange={({ target }) => setChosen(offered.find(({ id }) => id === target.value))}
        >
          <option value="">{t('chooseEmployee')}</option>
          {offered.map(({ id, name, email, blocked }) => (
            <option key={id} value={id}>
              {[name, email, blocked && t('blocked')].filter(Boolean).join(' · ')}
            </option>
          ))}
        </select>
      </label>
      <div className="actions">
        <button
          type="button"
          className="primary"
          disabled={!chosen || isBusy}
          onClick={() => chosen && onAdd(chosen)}
        >
          <UserPlus size={20} aria-hidden />
          {t('addMember')}
        </button>
      </div>
      <Pagination page={page} total={users.data.total} onPage={setPage} />
      <ErrorAlert error={users.error} />
    </>
  );
}
