import { ExternalLink } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { driveTexts } from './driveTexts.ts';
import type { GivenConsent, OpenConsent, StorageAction } from './usePhotoStorage.ts';

interface Props {
  readonly consent: OpenConsent;
  readonly completion: StorageAction<GivenConsent>;
}

/** Links to the drive's consent page. If the redirect back fails, the user can enter the code here. */
export function DriveConsentStep({ consent, completion }: Props) {
  const { t } = useTexts();
  const { drive, authorizationUrl, state } = consent;
  const [code, setCode] = useState('');

  function complete(event: FormEvent) {
    event.preventDefault();
    completion.mutate({ drive, code, state });
  }

  return (
    <form className="fields" onSubmit={complete}>
      <p>{t('photos.storage.oauthStepHint')}</p>
      <div className="actions">
        <a className="button primary" href={authorizationUrl} rel="noopener noreferrer">
          {t(driveTexts[drive].openConsent)}
          <ExternalLink size={20} aria-hidden />
        </a>
      </div>
      <TextField
        label={t('photos.storage.authCodeLabel')}
        autoComplete="off"
        spellCheck={false}
        value={code}
        onChange={({ target }) => setCode(target.value)}
      />
      <div className="actions">
        <RunButton type="submit" disabled={code.trim() === '' || completion.isPending}>
          {t('photos.storage.completeConnect')}
        </RunButton>
      </div>
    </form>
  );
}
