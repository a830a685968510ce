import { apiPath } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { type Employee, EmployeeUpdateInput } from '../../core/contracts/accounts.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useServerWrite } from '../../editing/useServerWrite.ts';
import { useVersionedForm } from '../../editing/useVersionedForm.ts';
import { VersionedForm } from '../../editing/VersionedForm.tsx';
import { useTexts } from '../../translations/useTexts.ts';

export function EmployeeEditor({ employee: { id, name, role } }: { readonly employee: Employee }) {
  const { t } = useTexts();
  const write = useServerWrite('account');
  const form = useVersionedForm({
    values: { name, role },
    version: 'none',
    contract: EmployeeUpdateInput,
    write,
    send: (input, then) =>
      write.mutate(serverWrite<EmployeeUpdateInput>('PATCH', apiPath`/users/${id}`, input), then),
  });
  return (
    <CollapsibleSection title={t('staff.edit')}>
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
    </CollapsibleSection>
  );
}
