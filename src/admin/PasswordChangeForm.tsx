import { useMutation, useQueryClient } from '@tanstack/react-query';
import { z } from 'zod';
import { apiPath } from '../core/api/apiPath.ts';
import { queryKeys } from '../core/api/queryKeys.ts';
import { apiFetch, setCsrfToken } from '../core/api/serverClient.ts';
import { PasswordChangeInput } from '../core/contracts/accounts.ts';
import { ErrorAlert } from '../core/ui/ErrorAlert.tsx';
import { TextField } from '../core/ui/TextField.tsx';
import { useValidatedForm } from '../core/ui/useValidatedForm.ts';
import { useTexts } from '../translations/useTexts.ts';

const emptyForm = { currentPassword: '', newPassword: '', confirmPassword: '' };
const PasswordAnswer = z.object({ csrfToken: z.string().optional() });

/** `required` for a user who still has a temporary password and may do nothing else. */
export function PasswordChangeForm({ required = false }: { readonly required?: boolean }) {
  const { t } = useTexts();
  const cache = useQueryClient();
  const form = useValidatedForm(PasswordChangeInput, emptyForm);
  const change = useMutation({ mutationFn: changePassword, onSuccess: takeOver });

  function takeOver({ csrfToken }: z.infer<typeof PasswordAnswer>) {
    if (csrfToken) setCsrfToken(csrfToken);
    form.reset();
    return cache.invalidateQueries({ queryKey: queryKeys.session() });
  }

  return (
    <form
      className="panel"
      noValidate
      onSubmit={form.submit((input) => change.mutate(input))}
      data-testid="password-form-panel"
    >
      {required ? <h1>{t('changePassword')}</h1> : <h2>{t('changePassword')}</h2>}
      {required && <p className="work-warning">{t('temporaryPasswordRequired')}</p>}
      <p className="soft">{t('companyAccounts.passwordSessionHint')}</p>
      <TextField
        label={t('currentPassword')}
        {...form.bind('currentPassword')}
        type="password"
        autoComplete="current-password"
        data-testid="pw-current"
      />
      <TextField
        label={t('newPassword')}
        hint={t('passwordHint')}
        {...form.bind('newPassword')}
        type="password"
        autoComplete="new-password"
        data-testid="pw-new"
      />
      <TextField
        label={t('companyAccounts.confirmNewPassword')}
        {...form.bind('confirmPassword')}
        type="password"
        autoComplete="new-password"
        data-testid="pw-confirm"
      />
      {form.problem && <p role="alert">{t(form.problem)}</p>}
      <ErrorAlert error={change.error} />
      {change.isSuccess && (
        <p role="status" className="done-note" data-testid="pw-saved">
          {t('companyAccounts.passwordChanged')}
        </p>
      )}
      <div className="actions">
        <button type="submit" className="primary" disabled={change.isPending} data-testid="pw-submit">
          {t(change.isPending ? 'saving' : 'changePassword')}
        </button>
      </div>
    </form>
  );
}

async function changePassword(input: PasswordChangeInput) {
  const answer = await apiFetch(apiPath`/me/password`, { method: 'POST', body: JSON.stringify(input) });
  return PasswordAnswer.parse(answer);
}
