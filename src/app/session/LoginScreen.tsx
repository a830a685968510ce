import { useMutation } from '@tanstack/react-query';
import { ShieldCheck } from 'lucide-react';
import { useState } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import { REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { type ServerWrite, sendWrite, serverWrite } from '../../core/api/serverWrite.ts';
import {
  AuthSession,
  type CompanyRegistrationInput,
  type LoginInput,
} from '../../core/contracts/accounts.ts';
import { FilterTabs } from '../../core/ui/FilterTabs.tsx';
import { LanguageSelect } from '../../core/ui/LanguageSelect.tsx';
import { applyLanguageMode, currentLanguageMode } from '../../translations/languageMode.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { BrandBlock } from './BrandBlock.tsx';
import { CompanyRegistrationForm } from './CompanyRegistrationForm.tsx';
import { FibreDrawing } from './FibreDrawing.tsx';
import { LoginForm } from './LoginForm.tsx';
import './login.css';

type Tab = 'login' | 'register';

interface Props {
  /** Begins the new session; the form shows why that failed. */
  readonly onAuth: (session: AuthSession) => Promise<void>;
}

export function LoginScreen({ onAuth }: Props) {
  const { t } = useTexts();
  const [mode, setMode] = useState(currentLanguageMode);
  const [tab, setTab] = useState<Tab>('login');
  const login = useMutation({
    mutationFn: async (input: LoginInput) => {
      // Whoever has a signal but no data must be able to try again.
      const signal = AbortSignal.timeout(REQUEST_TIMEOUT_MS);
      await onAuth(await openSession(serverWrite<LoginInput>('POST', apiPath`/auth/login`, input), signal));
    },
  });
  const registration = useMutation({
    mutationFn: async (input: CompanyRegistrationInput) =>
      onAuth(
        await openSession(
          serverWrite<CompanyRegistrationInput>('POST', apiPath`/auth/register-company`, input),
        ),
      ),
  });

  function chooseTab(chosen: Tab) {
    const other = chosen === 'login' ? registration : login;
    other.reset();
    setTab(chosen);
  }

  return (
    <div className="sign-in">
      <aside>
        <BrandBlock />
        <FibreDrawing />
        <div>
          <p className="eyebrow">{t('system')}</p>
          <p className="claim">{t('fieldWork')}</p>
          <p>{t('fieldIntro')}</p>
        </div>
        <p className="secure">
          <ShieldCheck size={20} aria-hidden />
          {t('secure')}
        </p>
      </aside>
      <main>
        <div className="top">
          <BrandBlock />
          <LanguageSelect
            mode={mode}
            onChange={(chosen) => {
              setMode(chosen);
              applyLanguageMode(chosen);
            }}
          />
        </div>
        <FilterTabs
          label={t('companyAccounts.authMode')}
          items={[
            { value: 'login', label: t('login'), testId: 'auth-tab-login' },
            { value: 'register', label: t('companyAccounts.registerCompany'), testId: 'auth-tab-register' },
          ]}
          value={tab}
          onChange={chooseTab}
        />
        <div hidden={tab !== 'login'}>
          <LoginForm request={login} />
        </div>
        <div hidden={tab !== 'register'}>
          <CompanyRegistrationForm request={registration} />
        </div>
        <footer>
          {t('brand')} · {t('secure')}
        </footer>
      </main>
    </div>
  );
}

async function openSession(write: ServerWrite, signal?: AbortSignal) {
  return AuthSession.parse(await sendWrite(write, { signal }));
}
