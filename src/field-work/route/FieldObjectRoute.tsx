import { Info } from 'lucide-react';
import { type ReactNode, useEffect, useState, useSyncExternalStore } from 'react';
import { Link, useLocation, useNavigate, useNavigationType, useParams } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { nameCable } from '../../core/display/nameCable.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { LoadingState } from '../../core/ui/LoadingState.tsx';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { BackLink } from '../../editing/BackLink.tsx';
import { useHeldWhileDirty } from '../../editing/forms/useHeldWhileDirty.ts';
import { useLayerState } from '../../offline/hooks/useLayerState.ts';
import { useMissingText } from '../../offline/hooks/useMissingText.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import { findStoredPackage } from '../../offline/packages/findStoredPackage.ts';
import { ConnectionRequiredNotice } from '../../offline/ui/ConnectionRequiredNotice.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { WaitingWorkLink } from '../remaining/WaitingWorkLink.tsx';
import type { FieldRoute } from '../workspace/ObjectPages.tsx';
import { OfflineFieldWorkspace } from '../workspace/OfflineFieldWorkspace.tsx';
import { chooseView, type ViewChoice } from './chooseView.ts';
import { isInPackage } from './isInPackage.ts';
import { PrimaryDocumentLink } from './PrimaryDocumentLink.tsx';
import { useFreshObject } from './useFreshObject.ts';
import { useMissingPackage } from './useMissingPackage.ts';

interface Props {
  readonly user: User;
  /** The server's screen of the same object. Absent until the server has confirmed the user. */
  readonly serverDetails?: ReactNode;
}

/**
 * The page of an object, cable or splice: either the server's screen, or the field-work view of the device's data.
 */
export function FieldObjectRoute({ user, serverDetails }: Props) {
  const { pathname, search } = useLocation();
  const { section, muffeId } = useParams();
  const query = new URLSearchParams(search);
  const onlineDetails = query.get('onlineDetails') === '1';
  const [former, setFormer] = useState<ViewChoice>();
  // After Back, and after the link that leaves the server's screen, the URL decides instead of the former choice.
  const isChosenAnew = useNavigationType() === 'POP' || query.get('onlineDetails') === '0';
  const choice = chooseView(
    {
      path: pathname,
      role: user.role,
      section,
      isMuffe: muffeId !== undefined,
      hasServerScreen: Boolean(serverDetails),
      onlineDetails,
      fieldWork: query.get('fieldWork') === '1',
    },
    isChosenAnew ? undefined : former,
  );
  // Remembers no choice before the server's screen is available: right after the start, the server may not have
  // confirmed the user yet.
  const hasChanged = choice.path !== former?.path || choice.view !== former.view;
  if (serverDetails && hasChanged) setFormer(choice);

  const isWithoutVault = useHeldWhileDirty(useIsWithoutVault(), pathname);
  const showsServer = useServerAtHand(Boolean(serverDetails) && (choice.view === 'server' || isWithoutVault));
  const isAdmin = user.role === 'ADMIN';
  useMarkedAddress(showsServer && !isAdmin && !onlineDetails && !isWithoutVault);
  if (showsServer) return <ServerView isVisited={!isAdmin && !isWithoutVault}>{serverDetails}</ServerView>;
  if (section === 'details') return <ConnectionRequiredNotice />;
  return <FieldView user={user} hasServerScreen={Boolean(serverDetails)} />;
}

/**
 * Whether the vault couldn't be opened, for example on a full disk, or is a legacy vault that hasn't been migrated yet.
 * The field-work view would load forever. Expired offline access doesn't count, since the vault opens as soon as the
 * server has confirmed the user.
 */
function useIsWithoutVault(): boolean {
  const { deviceBootstrap } = useOfflineLayer();
  const { error, identity, legacy } = useSyncExternalStore(
    deviceBootstrap.subscribe,
    deviceBootstrap.getState,
  );
  const hasFailed = error !== '' && error !== 'OFFLINE_LEASE_EXPIRED' && identity === undefined;
  return hasFailed || legacy !== undefined;
}

/**
 * Whether the wanted server screen can be shown. If opened without a connection, it would load forever, so it waits
 * until the server is back and no form holds unsaved input. A screen that is already open stays.
 */
function useServerAtHand(isWanted: boolean): boolean {
  const { localOnly } = useOfflineData();
  const { pathname } = useLocation();
  const [standsAt, setStandsAt] = useState<string>();
  const isAtHand = useHeldWhileDirty(!localOnly || standsAt === pathname, pathname);
  const standsNext = isWanted && isAtHand ? pathname : undefined;
  if (standsAt !== standsNext) setStandsAt(standsNext);
  return standsNext !== undefined;
}

/** Marks the URL while a crew sees the server's screen, so that a copied link opens the same screen. */
function useMarkedAddress(isUnmarked: boolean): void {
  const { pathname, search } = useLocation();
  const navigate = useNavigate();
  useEffect(() => {
    if (!isUnmarked) return;
    const query = new URLSearchParams(search);
    query.set('onlineDetails', '1');
    void navigate({ pathname, search: `?${query}` }, { replace: true });
  }, [isUnmarked, pathname, search, navigate]);
}

interface ServerViewProps {
  /** Whether the user normally works in the field-work view, and needs a link back to it. */
  readonly isVisited: boolean;
  readonly children: ReactNode;
}

function ServerView({ isVisited, children }: ServerViewProps) {
  const { t } = useTexts();
  const { localOnly } = useOfflineData();
  const { pathname } = useLocation();
  const { popId, section } = useParams();
  const hasWizard = popId !== undefined && section === 'splice-plan' && !localOnly;
  return (
    <>
      {isVisited && !hasWizard && (
        <BackLink to={`${pathname}?onlineDetails=0`} label="offlineNav.backToFieldWork" />
      )}
      {hasWizard && (
        <div className="actions">
          <Link className="button" to={`${pathname}?fieldWork=1`}>
            {t('popVisual.openWizard')}
          </Link>
        </div>
      )}
      {localOnly && <ConnectionRequiredNotice />}
      <fieldset disabled={localOnly} className="server-view">
        {children}
      </fieldset>
    </>
  );
}

interface FieldViewProps {
  readonly user: User;
  readonly hasServerScreen: boolean;
}

function FieldView({ user, hasServerScreen }: FieldViewProps) {
  const { t } = useTexts();
  const { pathname } = useLocation();
  const route = useFieldRoute();
  const offline = useOfflineData();
  const vaultUserId = useLayerState((layer) => layer.getVaultUserId());
  const stored = findStoredPackage(offline, route.projectId);
  const hasObject = isInPackage(stored, route);
  const canFetch = !offline.localOnly && offline.ready && vaultUserId === user.id;
  // If the package expires or is revoked, a half-written comment must stay on the screen.
  const isShown = useHeldWhileDirty(hasObject, pathname);
  const missing = useMissingPackage(route, canFetch && !hasObject, isShown);
  useFreshObject(route, canFetch && hasObject, missing.hasFetched);

  const missingText = useMissingText(route.projectId, offline.localOnly ? undefined : 'errors.NOT_FOUND');
  const isExpired = offline.expired?.some(({ project }) => project.id === route.projectId);
  // After the download, reading a large project from the device takes a moment.
  const isLoading = missing.isFetching || (canFetch && missing.hasFound && !isExpired);

  if (!offline.ready || vaultUserId === '') return <LoadingState />;
  const { projectId, objectId, cableId, assignmentId, section } = route;
  const isPart = objectId === undefined;
  const error = canFetch ? missing.error : null;
  const cable = stored?.cables.find(({ id }) => id === cableId);
  return (
    <>
      {isPart && <PageHeader title={cable ? nameCable(cable, stored?.cables ?? []) : t('ui339.tasks')} />}
      {!isShown && error && <ErrorState error={error} onRetry={missing.retry} />}
      {!isShown && isLoading && <LoadingState />}
      {!isShown && !isLoading && !error && <p role="status">{missingText}</p>}
      {/* The office may have removed what the last entry was about, so the link leads to the newest one. */}
      {!isShown && !isLoading && (
        <WaitingWorkLink
          operations={offline.operations.filter(({ wire }) => wire.projectId === projectId).reverse()}
        />
      )}
      {isShown && (
        <OfflineFieldWorkspace
          key={[projectId, objectId ?? cableId ?? assignmentId, section].join('/')}
          user={user}
          route={route}
        />
      )}
      {section === undefined && (stored || error) && (
        <FurtherLinks projectId={projectId} hasDetails={hasServerScreen} hasPlans={stored !== undefined} />
      )}
    </>
  );
}

interface FurtherLinksProps {
  readonly projectId: string;
  readonly hasDetails: boolean;
  readonly hasPlans: boolean;
}

/** Links to data that only the server has. */
function FurtherLinks({ projectId, hasDetails, hasPlans }: FurtherLinksProps) {
  const { t } = useTexts();
  const { localOnly } = useOfflineData();
  const { pathname } = useLocation();
  if (localOnly) {
    return (
      <CollapsibleSection title={t('manualPlanning.openPdf')}>
        <ConnectionRequiredNotice />
      </CollapsibleSection>
    );
  }
  return (
    <div className="actions">
      {hasDetails && (
        <Link className="button" to={`${pathname}?onlineDetails=1`}>
          <Info size={20} aria-hidden />
          {t('offlineNav.onlineDetails')}
        </Link>
      )}
      {hasPlans && <PrimaryDocumentLink projectId={projectId} />}
    </div>
  );
}

function useFieldRoute(): FieldRoute {
  const { id = '', kvzId, muffeId, popId, connectionId, assignmentId, section } = useParams();
  return { projectId: id, objectId: kvzId ?? muffeId ?? popId, cableId: connectionId, assignmentId, section };
}
