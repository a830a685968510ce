import { UserPlus } from 'lucide-react';
import { useState } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import type { ProjectMember } from '../../core/contracts/projects.ts';
import { PagedList } from '../../core/ui/PagedList.tsx';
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

  /** Whoever is chosen stays in sight on every page: nobody is given access unseen. */
  function listOffered(users: readonly ProjectMember[]): readonly ProjectMember[] {
    const employees = users.filter(({ role }) => role === 'EMPLOYEE');
    const isListed = employees.some(({ id }) => id === chosen?.id);
    return chosen && !isListed ? [chosen, ...employees] : employees;
  }

  return (
    <>
      <PagedList query={users} page={page} onPage={setPage}>
        {(rows) => (
          <label>
            {t('assignEmployee')}
            <select
              value={chosen?.id ?? ''}
              onChange={({ target }) => setChosen(listOffered(rows).find(({ id }) => id === target.value))}
            >
              <option value="">{t('chooseEmployee')}</option>
              {listOffered(rows).map(({ id, name, email, blocked }) => (
                <option key={id} value={id}>
                  {[name, email, blocked && t('blocked')].filter(Boolean).join(' · ')}
                </option>
              ))}
            </select>
          </label>
        )}
      </PagedList>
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
    </>
  );
}
