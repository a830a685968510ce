import { apiPath } from '../../core/api/apiPath.ts';
import { searchAnswer } from '../../core/api/findWritten.ts';
import { type Outcome, serverWrite } from '../../core/api/serverWrite.ts';
import { type Employee, PasswordResetInput } from '../../core/contracts/accounts.ts';
import { TextField } from '../../core/ui/TextField.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import type { ServerWriting } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { accountsQuery } from './accountsQuery.ts';

interface Props {
  readonly employee: Employee;
  readonly reset: ServerWriting;
  readonly onClose: () => void;
}

export function PasswordResetDialog({ employee, reset, onClose }: Props) {
  const { t } = useTexts();
  const path = apiPath`/users/${employee.id}/password`;
  const form = useVersionedForm({
    values: { password: '' },
    version: 'none',
    contract: PasswordResetInput,
    keptAs: undefined,
    write: reset,
    send: (input, then) =>
      reset.mutate(serverWrite<PasswordResetInput>('POST', path, input, searchReset(employee)), then),
    onSaved: onClose,
  });
  return (
    <VersionedForm
      form={form}
      dialog={{ title: `${t('resetPassword')} · ${employee.name}`, onClose }}
      saveLabel={t('resetPassword')}
    >
      <TextField
        label={t('newPassword')}
        hint={t('passwordHint')}
        {...form.text('password')}
        type="password"
        autoComplete="new-password"
        data-autofocus
        required
        maxLength={128}
      />
    </VersionedForm>
  );
}

/**
 * A repeated reset could overwrite a password that the employee has chosen by then. So after a lost answer, the
 * account is checked for a temporary password instead. If it already had one before, that proves nothing, and the
 * reset is repeated.
 */
function searchReset({ id, login, mustChangePassword }: Employee): Outcome {
  if (mustChangePassword) return 'repeatable';
  return searchAnswer(accountsQuery(login), (rows) =>
    rows.find((row) => row.id === id && row.mustChangePassword),
  );
}
