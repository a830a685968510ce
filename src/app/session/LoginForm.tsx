import type { UseMutationResult } from '@tanstack/react-query';
import { LoginInput } from '../../core/contracts/accounts.ts';
import { TextField } from '../../core/ui/TextField.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { ValidationAlert } from '../../editing/writing/ValidationAlert.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { AuthErrorMessage } from './AuthErrorMessage.tsx';

const emptyForm = { login: '', password: '' };

/** Doesn't use `VersionedForm`, which would treat a half-typed login as unsaved work and ask before leaving. */
export function LoginForm({ request }: { readonly request: UseMutationResult<void, Error, LoginInput> }) {
  const { t } = useTexts();
  const form = useVersionedForm({
    values: emptyForm,
    contract: LoginInput,
    keptAs: undefined,
    write: request,
    send: request.mutate,
  });
  return (
    <form
      noValidate
      onSubmit={(event) => {
        event.preventDefault();
        form.submit();
      }}
    >
      <header>
        <p className="eyebrow">{t('privateAccess')}</p>
        <h1>{t('loginHeading')}</h1>
        <p className="soft">{t('loginIntro')}</p>
      </header>
      <TextField
        label={t('companyAccounts.loginLabel')}
        {...form.text('login')}
        type="text"
        autoComplete="username"
        autoCapitalize="none"
        spellCheck={false}
        data-testid="login-input"
      />
      <TextField
        label={t('password')}
        {...form.text('password')}
        type="password"
        autoComplete="current-password"
        data-testid="password-input"
      />
      <ValidationAlert invalid={form.problem !== undefined} texts={form.problem}>
        <AuthErrorMessage error={request.error} loginContext />
      </ValidationAlert>
      <button type="submit" className="primary" disabled={request.isPending} data-testid="login-submit">
        {t(request.isPending ? 'loading' : 'login')}
      </button>
      <p className="soft">{t('companyAccounts.employeeNote')}</p>
    </form>
  );
}
