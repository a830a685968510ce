import { useMutation } from '@tanstack/react-query';
import { ShieldCheck } from 'lucide-react';
import { useState } from 'react';
import type { AuthSession, CompanyRegistrationInput, LoginInput } from '../../core/contracts/accounts.ts';
import { FilterTabs } from '../../core/ui/FilterTabs.tsx';
import { LanguageSelect } from '../../core/ui/LanguageSelect.tsx';
import { applyLanguageMode, currentLanguageMode } from '../../translations/languageMode.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { BrandBlock } from './BrandBlock.tsx';
import { CompanyRegistrationForm } from './CompanyRegistrationForm.tsx';
import { FibreDrawing } from './FibreDrawing.tsx';
import { LoginForm } from './LoginForm.tsx';
import { sendLogin } from './sendLogin.ts';
import { useRegistration } from './useRegistration.ts';
import { useSessionLoss } from './useSessionLoss.ts';
import './login.css';

type Tab = 'login' | 'register';

interface Props {
  /** Begins the new session. If that fails, the form shows the error. */
  readonly onAuth: (session: AuthSession) => Promise<void>;
}

export function LoginScreen({ onAuth }: Props) {
  const { t } = useTexts();
  const [mode, setMode] = useState(currentLanguageMode);
  const [tab, setTab] = useState<Tab>('login');
  const isSessionLost = useSessionLoss();
  const registerCompany = useRegistration();
  const login = useMutation({
    mutationFn: async (input: LoginInput) => onAuth(await sendLogin(input)),
  });
  const registration = useMutation({
    mutationFn: async (input: CompanyRegistrationInput) => onAuth(await registerCompany(input)),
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
        {isSessionLost && (
          <p role="status" className="work-warning">
            {t('errors.UNAUTHORIZED')}
          </p>
        )}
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
