import { useContext, useEffect, useRef, useState, useSyncExternalStore } from 'react';
import type { DownloadProgress } from '../../core/platform/androidPlugins.ts';
import { Modal } from '../../core/ui/Modal.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { LeaveGuardContext } from '../../editing/forms/LeaveGuardContext.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { AndroidUpdate } from './checkAndroidUpdate.ts';
import { type AppUpdate, createAppUpdate, isOfferShown, type UpdateState } from './createAppUpdate.ts';
import { describeProgress } from './describeProgress.ts';
import './update.css';

/** Checks for a newer build and offers it in a dialog over any screen. */
export function AndroidUpdateDialog() {
  const { unsavedChanges } = useContext(LeaveGuardContext);
  const [appUpdate] = useState(() => createAppUpdate());
  const state = useSyncExternalStore(appUpdate.subscribe, appUpdate.get);
  const hasUnsavedInput = useSyncExternalStore(unsavedChanges.subscribe, unsavedChanges.areThere);
  useEffect(() => appUpdate.start(), [appUpdate]);

  if (!state.update || !isOfferShown(state, hasUnsavedInput)) return null;
  return <UpdateOffer appUpdate={appUpdate} state={state} update={state.update} />;
}

interface OfferProps {
  readonly appUpdate: AppUpdate;
  readonly state: UpdateState;
  readonly update: AndroidUpdate;
}

function UpdateOffer({ appUpdate, state, update }: OfferProps) {
  const { t } = useTexts();
  const { canInstall, progress, hasFailed } = state;
  const { remote, localVersionName, localVersionCode } = update;
  const isDownloading = progress !== undefined;

  return (
    <Modal
      title={t(remote.forceUpdate ? 'appUpdate.forceTitle' : 'appUpdate.title')}
      className="update"
      busy={isDownloading}
      onClose={() => remote.forceUpdate || appUpdate.postpone()}
      actions={
        <>
          {!remote.forceUpdate && (
            <button type="button" disabled={isDownloading} onClick={appUpdate.postpone}>
              {t('appUpdate.later')}
            </button>
          )}
          <RunButton
            className={canInstall ? 'primary' : undefined}
            isRunning={isDownloading}
            onClick={appUpdate.install}
          >
            {t(isDownloading ? 'appUpdate.downloading' : 'appUpdate.updateNow')}
          </RunButton>
        </>
      }
    >
      <p className="update-versions">
        {t('appUpdate.versionLine', {
          current: `${localVersionName} (${localVersionCode})`,
          next: `${remote.versionName} (${remote.versionCode})`,
        })}
      </p>
      {remote.releaseNotes !== '' && <ReleaseNotes notes={remote.releaseNotes} />}
      {!canInstall && (
        <PermissionHint isDisabled={isDownloading} onOpenSettings={appUpdate.openPermissionSettings} />
      )}
      {progress && <ProgressLine progress={progress} />}
      {hasFailed && <DownloadFailure />}
    </Modal>
  );
}

function ReleaseNotes({ notes }: { readonly notes: string }) {
  const { t } = useTexts();
  const label = t('appUpdate.releaseNotesLabel');
  return (
    <section className="update-notes" aria-label={label}>
      <h3>{label}</h3>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: long notes must also scroll by keyboard */}
      <p tabIndex={0}>{notes}</p>
    </section>
  );
}

interface HintProps {
  readonly isDisabled: boolean;
  readonly onOpenSettings: () => void;
}

function PermissionHint({ isDisabled, onOpenSettings }: HintProps) {
  const { t } = useTexts();
  const button = useInSight<HTMLButtonElement>();
  return (
    <div className="update-permission">
      <p role="status">{t('appUpdate.permissionHint')}</p>
      <button ref={button} type="button" className="primary" disabled={isDisabled} onClick={onOpenSettings}>
        {t('appUpdate.openPermissionSettings')}
      </button>
    </div>
  );
}

function ProgressLine({ progress }: { readonly progress: DownloadProgress }) {
  const { t } = useTexts();
  const line = useInSight<HTMLDivElement>();
  const percent = progress.progress < 0 ? 35 : Math.min(100, progress.progress);
  return (
    <div ref={line} className="update-progress" role="status">
      <span>{t('appUpdate.downloading')}</span>
      <b>{describeProgress(progress)}</b>
      <div className="update-bar">
        <div style={{ width: `${percent}%` }} />
      </div>
    </div>
  );
}

function DownloadFailure() {
  const { t } = useTexts();
  return (
    <p ref={useInSight<HTMLParagraphElement>()} role="alert">
      {t('appUpdate.downloadError')}
    </p>
  );
}

/** Scrolls a new part of the dialog into view, since it may be below the edge of a small screen. */
function useInSight<Element extends HTMLElement>() {
  const element = useRef<Element>(null);
  useEffect(() => {
    element.current?.scrollIntoView({ block: 'nearest' });
  }, []);
  return element;
}
