import { Pencil } from 'lucide-react';
import { useState } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { type Employee, EmployeeUpdateInput } from '../../core/contracts/accounts.ts';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { useUnversionedWrite } from '../../editing/writing/useUnversionedWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { accountsQuery } from './accountsQuery.ts';

interface Props {
  readonly employee: Employee;
  readonly onSaved: (change: EmployeeUpdateInput) => void;
}

/** A button in an employee's row, and the form that it opens below the row. */
export function EmployeeEditor({ employee: { id, login, name, role }, onSaved }: Props) {
  const { t } = useTexts();
  const accounts = accountsQuery(login);
  const findAccount = (rows: readonly Employee[]) => rows.find((row) => row.id === id);
  const write = useUnversionedWrite('account', { name, role }, accounts, findAccount);
  const form = useVersionedForm({
    values: { name, role },
    version: 'none',
    contract: EmployeeUpdateInput,
    keptAs: `employee:${id}`,
    write,
    send(input, then) {
      const outcome = searchChange(accounts, findAccount);
      write.mutate(serverWrite<EmployeeUpdateInput>('PATCH', apiPath`/users/${id}`, input, outcome), {
        ...then,
        onSuccess(answer) {
          onSaved(input);
          then.onSuccess(answer);
        },
      });
    },
  });
  // Starts open if it still contains unsaved input.
  const [isOpen, setIsOpen] = useState(form.isEdited);
  return (
    <>
      <IconButton
        icon={Pencil}
        label={t('staff.edit')}
        isExpanded={isOpen}
        onPress={() => setIsOpen(!isOpen)}
      />
      <div className="employee-form" hidden={!isOpen}>
        <VersionedForm form={form} canSave={form.values.name.trim() !== ''}>
          <TextField label={t('name')} {...form.text('name')} maxLength={100} />
          <label>
            {t('role')}
            <select {...form.text('role')}>
              <option value="EMPLOYEE">{t('employee')}</option>
              <option value="ADMIN">{t('admin')}</option>
            </select>
          </label>
        </VersionedForm>
      </div>
    </>
  );
}
