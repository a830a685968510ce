import type { UseMutationResult } from '@tanstack/react-query';
import { useState } from 'react';
import type { Employee } from '../../core/contracts/accounts.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { Modal } from '../../core/ui/Modal.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly employee: Employee;
  readonly reset: UseMutationResult<unknown, Error, { readonly id: string; readonly password: string }>;
  readonly onClose: () => void;
}

export function PasswordResetDialog({ employee, reset, onClose }: Props) {
  const { t } = useTexts();
  const [password, setPassword] = useState('');
  return (
    <Modal
      title={`${t('resetPassword')} · ${employee.name}`}
      busy={reset.isPending}
      onClose={onClose}
      onSubmit={() => reset.mutate({ id: employee.id, password }, { onSuccess: onClose })}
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
