import { useState } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { Employee, PasswordResetInput } from '../../core/contracts/accounts.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { Modal } from '../../core/ui/Modal.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import type { ServerWriting } from '../../editing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly employee: Employee;
  readonly reset: ServerWriting;
  readonly onClose: () => void;
}

export function PasswordResetDialog({ employee, reset, onClose }: Props) {
  const { t } = useTexts();
  const [password, setPassword] = useState('');

  function save() {
    const path = apiPath`/users/${employee.id}/password`;
    reset.mutate(serverWrite<PasswordResetInput>('POST', path, { password }), { onSuccess: onClose });
  }

  return (
    <Modal
      title={`${t('resetPassword')} · ${employee.name}`}
      busy={reset.isPending}
      onClose={onClose}
      onSubmit={save}
      actions={
        <>
          <button type="button" disabled={reset.isPending} onClick={onClose}>
            {t('cancel')}
          </button>
          <button type="submit" className="primary" disabled={reset.isPending}>
            {t('resetPassword')}
          </button>
        </>
      }
    >
      <TextField
        label={t('newPassword')}
        type="password"
        autoComplete="new-password"
        data-autofocus
        required
        minLength={12}
        maxLength={128}
        value={password}
        onChange={({ target }) => setPassword(target.value)}
      />
      <ErrorAlert error={reset.error} />
    </Modal>
  );
}
