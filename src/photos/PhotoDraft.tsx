import { useLocation } from 'react-router';
import { canonicalJson } from '../core/contracts/canonicalJson.ts';
import type { PhotoScope } from '../core/contracts/photos.ts';
import { useHeldWhileDirty } from '../editing/forms/useHeldWhileDirty.ts';
import { useRemoved } from '../editing/forms/useRemoved.ts';
import { useOfflineData } from '../offline/hooks/useOfflineData.ts';
import { findStoredPackage } from '../offline/packages/findStoredPackage.ts';
import { useTexts } from '../translations/useTexts.ts';
import type { Draft, PhotoDrafts } from './createPhotoDrafts.ts';
import { PhotoComposer } from './PhotoComposer.tsx';
import type { OfflinePhotoContext } from './packagePhotoContext.ts';
import { findRequestedScope, type PhotoTarget } from './photoRequest.ts';
import { usePhotoSettings } from './usePhotoSettings.ts';

interface Props {
  readonly draft: Draft;
  readonly drafts: PhotoDrafts;
  readonly target: PhotoTarget;
  readonly userId: string;
  readonly context: OfflinePhotoContext;
  readonly initialScope?: PhotoScope;
}

const GENERAL: PhotoScope = { type: 'GENERAL' };

/** Renders the form for a draft, or a message if the work to be photographed isn't among the known subjects. */
export function PhotoDraft({ draft, drafts, target, userId, context, initialScope }: Props) {
  const { t } = useTexts();
  const settings = usePhotoSettings(userId, context.policy);
  const removed = useRemoved(target.objectId, context.scopes, ({ scope }) => canonicalJson(scope));
  const stored = findStoredPackage(useOfflineData(), target.projectId);
  const begunWith = useHeldWhileDirty(stored, useLocation().pathname);
  const requested = draft.work && findRequestedScope(draft.work, [...context.scopes, ...removed]);
  if (draft.work && !requested) return <p role="alert">{t('photos.prepareOffline')}</p>;
  const chosen = canonicalJson(draft.subjects?.[target.objectId] ?? null);
  const choices = [...context.scopes, ...removed.filter(({ scope }) => canonicalJson(scope) === chosen)];
  return (
    <PhotoComposer
      target={target}
      label={context.label}
      choices={choices}
      scope={requested ?? initialScope ?? choices[0]?.scope ?? GENERAL}
      isScopeFixed={requested !== undefined}
      draft={draft}
      begunWith={begunWith}
      onChange={(input) => drafts.change(draft.key, input)}
      policy={settings.policy}
      caption={settings.caption}
      isLoadingSettings={settings.isLoading}
      onSave={(store) => drafts.save(draft.key, store)}
      onClose={drafts.end}
    />
  );
}
