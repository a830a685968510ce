import { keepPreviousData, useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { type BlockInput, type Employee, EmployeePage } from '../../core/contracts/accounts.ts';
import { ConfirmDialog } from '../../core/ui/ConfirmDialog.tsx';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { accountsQuery } from './accountsQuery.ts';
import { EmployeeRow } from './EmployeeRow.tsx';
import { PasswordResetDialog } from './PasswordResetDialog.tsx';

/** The company's accounts. Administrators can edit or block them, and reset their passwords. */
export function EmployeeList() {
  const { t } = useTexts();
  const { localOnly } = useOfflineData();
  const [page, setPage] = useState(1);
  const [search, setSearch] = useState('');
  const employees = useQuery({
    ...readQuery(
      queryKeys.employees(page, search),
      apiPath`/company/employees?page=${page}&search=${search}`,
      EmployeePage,
    ),
    enabled: !localOnly,
    placeholderData: keepPreviousData,
  });
  const [resetting, setResetting] = useState<Employee>();
  const reset = useServerWrite('account');
  const [blocking, setBlocking] = useState<Employee>();
  const blockChange = useServerWrite('account');
  const cache = useQueryClient();

  function block(employee: Employee, blocked: boolean) {
    blockChange.mutate(changeBlock(employee, blocked), {
      onSuccess() {
        // The dialog may already be about another employee.
        setBlocking((asked) => (asked?.id === employee.id ? undefined : asked));
        showStored(employee, { blocked });
      },
    });
  }

  /** Shows a stored change even if the list can't be refetched. */
  function showStored({ id }: Employee, change: Partial<Employee>) {
    cache.setQueryData<EmployeePage>(queryKeys.employees(page, search), (shown) => {
      const show = (row: Employee) => (row.id === id ? { ...row, ...change } : row);
      return shown && { ...shown, items: shown.items.map(show) };
    });
  }

  return (
    <section className="panel" aria-label={t('companyAccounts.tabEmployees')}>
      <PagedList
        query={employees}
        page={page}
        onPage={setPage}
        search={{
          label: t('staff.search'),
          value: search,
          onChange(text) {
            setSearch(text);
            setPage(1);
          },
        }}
        empty={<p>{t('noUsers')}</p>}
      >
        {(rows) => (
          <ul className="rows">
            {rows.map((employee) => (
              <EmployeeRow
                key={employee.id}
                employee={employee}
                onSaved={(change) => showStored(employee, change)}
                // False while the dialog is open: the dialog blocks the list, and can only return the focus to an
                // enabled button.
                isResetting={reset.isPending && !resetting}
                onReset={() => {
                  reset.reset();
                  setResetting(employee);
                }}
                isBlocking={!blocking && blockChange.isRunning(blockPath(employee))}
                onBlock={() => {
                  blockChange.reset();
                  if (employee.blocked) block(employee, false);
                  else setBlocking(employee);
                }}
              />
            ))}
          </ul>
        )}
      </PagedList>
      {!blocking && <ErrorAlert error={blockChange.error} />}
      {reset.isSuccess && (
        <p role="status" className="done-note">
          {t('saved')}
        </p>
      )}

      {resetting && (
        <PasswordResetDialog employee={resetting} reset={reset} onClose={() => setResetting(undefined)} />
      )}
      {blocking && (
        <ConfirmDialog
          title={t('blockConfirm', { name: blocking.name })}
          busy={blockChange.isRunning(blockPath(blocking))}
          onConfirm={() => block(blocking, true)}
          onCancel={() => setBlocking(undefined)}
        >
          <ErrorAlert error={blockChange.error} />
        </ConfirmDialog>
      )}
    </section>
  );
}

function changeBlock(employee: Employee, blocked: boolean) {
  const { id, login } = employee;
  const outcome = searchChange(accountsQuery(login), (rows) => rows.find((row) => row.id === id));
  return serverWrite<BlockInput>('PATCH', blockPath(employee), { blocked }, outcome);
}

function blockPath({ id }: Employee) {
  return apiPath`/users/${id}/blocked`;
}
