import { UserPlus } from 'lucide-react';
import { useState } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import type { ProjectMember } from '../../core/contracts/projects.ts';
import { PagedSelect } from '../../core/ui/PagedSelect.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { useUserList } from './useUserList.ts';

interface Props {
  readonly isBusy: boolean;
  readonly onAdd: (user: ProjectMember) => void;
}

/**
 * Selects an employee of the company. The selected one stays visible on every page, so that nobody gets access by
 * mistake.
 */
export function MemberChoice({ isBusy, onAdd }: Props) {
  const { t } = useTexts();
  const [page, setPage] = useState(1);
  const [chosen, setChosen] = useState<ProjectMember>();
  const users = useUserList(queryKeys.users(page), apiPath`/users`, page);
  const employees = users.data?.items.filter(({ role }) => role === 'EMPLOYEE') ?? [];

  function choose(id: string) {
    setChosen(id === chosen?.id ? chosen : employees.find((employee) => employee.id === id));
  }

  return (
    <div className="member-choice">
      <PagedSelect
        label={t('assignEmployee')}
        noneLabel={t('chooseEmployee')}
        query={{ ...users, data: users.data && { ...users.data, items: employees } }}
        page={page}
        onPage={setPage}
        value={chosen?.id ?? ''}
        onChange={choose}
        describe={({ name, email, blocked }) =>
          [name, email, blocked && t('blocked')].filter(Boolean).join(' · ')
        }
        isOptional
      />
      <RunButton
        className="primary"
        disabled={!chosen}
        isRunning={isBusy}
        onClick={() => chosen && onAdd(chosen)}
      >
        <UserPlus size={20} aria-hidden />
        {t('addMember')}
      </RunButton>
    </div>
  );
}
