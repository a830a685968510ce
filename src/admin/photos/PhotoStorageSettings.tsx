import { Cloud, HardDrive } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { CloudDrive, type PhotoStorageState } from '../../core/contracts/photoStorage.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { FilterTabs } from '../../core/ui/FilterTabs.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { DriveConfigForm } from './DriveConfigForm.tsx';
import { DriveConsentStep } from './DriveConsentStep.tsx';
import { driveTexts } from './driveTexts.ts';
import { configOf } from './photoStorageQuery.ts';
import { StorageActions } from './StorageActions.tsx';
import { takeDriveConsent } from './takeDriveConsent.ts';
import { type PhotoStorage, usePhotoStorage } from './usePhotoStorage.ts';

/** Where the company's photos are stored: on the server, or in a cloud drive of the company. */
export function PhotoStorageSettings() {
  const { t } = useTexts();
  const storage = usePhotoStorage();
  const { state, openConsent } = storage;
  const [drive, setDrive] = useState<CloudDrive>();
  const [savedDrive, setSavedDrive] = useState<CloudDrive>();
  const panel = useReturnedConsent(storage, setDrive);
  if (drive === undefined && state) setDrive(state.provider === 'ONEDRIVE' ? 'ONEDRIVE' : 'GOOGLE_DRIVE');

  return (
    <section className="panel" ref={panel}>
      <h2>{t('photos.storage.title')}</h2>
      <p className="soft">{t('photos.storage.intro')}</p>
      {state && drive && (
        <>
          <StorageFacts state={state} />
          <FilterTabs
            label={t('photos.storage.oauthConfigTitle')}
            items={CloudDrive.options.map((option) => ({
              value: option,
              label: `${t(driveTexts[option].name)} (${t(
                configOf(state, option).isConfigured
                  ? 'photos.storage.configReadyBadge'
                  : 'photos.storage.configIncompleteBadge',
              )})`,
            }))}
            value={drive}
            onChange={(chosen) => {
              setDrive(chosen);
              setSavedDrive(undefined);
            }}
          />
          {!configOf(state, drive).isConfigured && (
            <p className="work-warning">{t('photos.storage.notConfiguredHint')}</p>
          )}
          {CloudDrive.options.map((option) => (
            <div key={option} hidden={option !== drive}>
              <DriveConfigForm
                drive={option}
                config={configOf(state, option)}
                showsSaved={savedDrive === option}
                onSaved={() => {
                  setSavedDrive(option);
                  storage.setOutcome(undefined);
                }}
              />
            </div>
          ))}
          <StorageActions
            storage={storage}
            state={state}
            drive={drive}
            isConfigured={configOf(state, drive).isConfigured}
          />
          {openConsent && (
            <DriveConsentStep
              key={openConsent.state}
              consent={openConsent}
              completion={storage.completeConsent}
            />
          )}
        </>
      )}
      <QueryState query={storage.reading} />
      <StorageOutcome storage={storage} />
      <ErrorAlert error={storage.error} ownTexts="photos.errors" />
    </section>
  );
}

function StorageFacts({ state }: { readonly state: PhotoStorageState }) {
  const { t, tFirst } = useTexts();
  const Icon = state.provider === 'LOCAL_SERVER' ? HardDrive : Cloud;
  return (
    <dl className="facts">
      <div>
        <dt>{t('photos.storage.activeProvider')}</dt>
        <dd className="with-icon">
          <Icon size={20} aria-hidden />
          {t(`photos.storage.providers.${state.provider}`)}
        </dd>
      </div>
      <div>
        <dt>{t('photos.storage.connectionStatus')}</dt>
        <dd>{tFirst([`photos.storage.status.${state.status}`]) ?? state.status}</dd>
      </div>
      {state.accountEmail && (
        <div>
          <dt>{t('photos.storage.account')}</dt>
          <dd>{state.accountEmail}</dd>
        </div>
      )}
    </dl>
  );
}

/** The outcome of the last connection and of the last test. */
function StorageOutcome({ storage: { outcome, testResult } }: { readonly storage: PhotoStorage }) {
  const { t, tFirst } = useTexts();
  return (
    <>
      {outcome?.type === 'connected' && (
        <p role="status" className="done-note">
          {t('photos.storage.oauthConnectedOk')}
        </p>
      )}
      {outcome?.type === 'refused' && (
        <p role="alert">{t('photos.storage.oauthCallbackError', { error: outcome.reason })}</p>
      )}
      {testResult?.ok && (
        <p role="status" className="done-note">
          {t('photos.storage.testOk')}
        </p>
      )}
      {testResult?.ok === false && (
        <p role="alert">
          {tFirst([`photos.errors.${testResult.errorCode ?? 'PHOTO_DRIVE_UNAVAILABLE'}`]) ??
            t('photos.storage.testFailed')}
        </p>
      )}
    </>
  );
}

/**
 * Completes the connection after a drive's consent page has redirected the administrator back to this page. Then
 * scrolls to the outcome, since it is at the end of the panel.
 */
function useReturnedConsent(storage: PhotoStorage, onDrive: (drive: CloudDrive) => void) {
  const { setOutcome } = storage;
  const { mutate: complete } = storage.completeConsent;
  const panel = useRef<HTMLElement>(null);
  const hasReturned = useRef(false);
  const isTold = !storage.reading.isPending && Boolean(storage.outcome ?? storage.error);
  useEffect(() => {
    const returned = takeDriveConsent();
    if (!returned) return;
    const { drive, code, state, error } = returned;
    hasReturned.current = true;
    onDrive(drive);
    if (error) setOutcome({ type: 'refused', reason: error });
    else if (code && state) complete({ drive, code, state });
  }, [complete, onDrive, setOutcome]);

  useEffect(() => {
    if (!isTold || !hasReturned.current) return;
    hasReturned.current = false;
    panel.current?.lastElementChild?.scrollIntoView({ block: 'center' });
  }, [isTold]);
  return panel;
}
