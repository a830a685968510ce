import { UserMinus } from 'lucide-react';
import { useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery } from '../../core/api/readQuery.ts';
import { type EmptyInput, serverWrite } from '../../core/api/serverWrite.ts';
import { ProjectMember } from '../../core/contracts/projects.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { focusParentOnUnmount } from '../../core/ui/focusParentOnUnmount.ts';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { MemberChoice } from './MemberChoice.tsx';
import { useUserList } from './useUserList.ts';
import '../objects.css';

/** The employees who have access to a project. */
export function ProjectMembers({ projectId }: { readonly projectId: string }) {
  const { t } = useTexts();
  const [page, setPage] = useState(1);
  const path = apiPath`/projects/${projectId}/members`;
  const members = useUserList(queryKeys.members(projectId, page), path, page);
  const access = useServerWrite('project', { isList: true });

  const pathOf = ({ id }: ProjectMember) => joinPaths(path, apiPath`/${id}`);

  function changeAccess(method: 'PUT' | 'DELETE', member: ProjectMember) {
    const everybody = readAllQuery(queryKeys.members(projectId, 'all'), path, ProjectMember);
    const outcome = searchChange(
      everybody,
      (now) => now.some(({ id }) => id === member.id) === (method === 'PUT'),
    );
    access.mutate(serverWrite<EmptyInput>(method, pathOf(member), {}, outcome));
  }

  function remove(member: ProjectMember) {
    if (window.confirm(t('removeMemberConfirm', { name: member.name }))) changeAccess('DELETE', member);
  }

  return (
    <section className="panel">
      <h2>{t('members')}</h2>
      <MemberChoice isBusy={access.isPending} onAdd={(user) => changeAccess('PUT', user)} />
      {access.isPending && <SavingNote />}
      <ErrorAlert error={access.error} />
      {access.isSuccess && (
        <p role="status" className="done-note">
          {t('saved')}
        </p>
      )}
      <PagedList
        query={members}
        page={page}
        onPage={setPage}
        empty={<p className="soft">{t('noMembers')}</p>}
      >
        {(rows) => (
          <ul className="rows">
            {rows.map((member) => (
              <li key={member.id} ref={focusParentOnUnmount}>
                <span className="grow">
                  <b>{member.name}</b>
                  <br />
                  <small>{member.email}</small>
                </span>
                <IconButton
                  icon={UserMinus}
                  label={`${t('removeMember')} · ${member.name}`}
                  isRunning={access.isRunning(pathOf(member))}
                  onPress={() => remove(member)}
                />
              </li>
            ))}
          </ul>
        )}
      </PagedList>
    </section>
  );
}
