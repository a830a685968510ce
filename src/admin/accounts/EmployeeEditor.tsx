import { type FormEvent, useState } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { type Employee, type EmployeeUpdateInput, UserRole } from '../../core/contracts/accounts.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useServerWrite } from '../../editing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';

export function EmployeeEditor({ employee }: { readonly employee: Employee }) {
  const { t } = useTexts();
  const [shown, setShown] = useState(employee);
  const [{ name, role }, setInput] = useState<EmployeeUpdateInput>(employee);
  // A change that somebody else has saved replaces what stands in the fields.
  if (shown.name !== employee.name || shown.role !== employee.role) {
    setShown(employee);
    setInput(employee);
  }
  const change = useServerWrite('account');

  function save(event: FormEvent) {
    event.preventDefault();
    change.mutate(serverWrite<EmployeeUpdateInput>('PATCH', apiPath`/users/${employee.id}`, { name, role }));
  }

  return (
    <CollapsibleSection title={t('staff.edit')}>
      <form className="fields" onSubmit={save}>
        <TextField
          label={t('name')}
          maxLength={100}
          value={name}
          onChange={({ target }) => setInput({ name: target.value, role })}
        />
        <label>
          {t('role')}
          <select
            value={role}
            onChange={({ target }) => setInput({ name, role: UserRole.parse(target.value) })}
          >
            <option value="EMPLOYEE">{t('employee')}</option>
            <option value="ADMIN">{t('admin')}</option>
          </select>
        </label>
        <ErrorAlert error={change.error} />
        {change.isSuccess && (
          <p role="status" className="done-note">
            {t('saved')}
          </p>
        )}
        <div className="actions">
          <button type="submit" className="primary" disabled={change.isPending || name.trim() === ''}>
            {t('save')}
          </button>
        </div>
      </form>
    </CollapsibleSection>
  );
}
