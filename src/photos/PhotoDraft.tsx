import type { PhotoScope } from '../core/contracts/photos.ts';
import { useTexts } from '../translations/useTexts.ts';
import { PhotoComposer } from './PhotoComposer.tsx';
import type { OfflinePhotoContext } from './packagePhotoContext.ts';
import { findRequestedScope, type PhotoSelection, type PhotoTarget } from './photoRequest.ts';
import type { Draft } from './usePhotoDraft.ts';
import { usePhotoSettings } from './usePhotoSettings.ts';

interface Props {
  readonly draft: Draft;
  readonly target: PhotoTarget;
  readonly userId: string;
  readonly context: OfflinePhotoContext;
  readonly initialScope?: PhotoScope;
  readonly onSelect: (selection: PhotoSelection) => void;
  readonly onEnd: () => void;
}

const GENERAL: PhotoScope = { type: 'GENERAL' };

/** The composer with all that it needs to know, or why there can't be one. */
export function PhotoDraft({ draft, target, userId, context, initialScope, onSelect, onEnd }: Props) {
  const { t } = useTexts();
  const settings = usePhotoSettings(userId, context.policy);
  const requested = draft.work && findRequestedScope(draft.work, context.scopes);
  if (draft.work && !requested) return <p role="alert">{t('photos.prepareOffline')}</p>;
  return (
    <PhotoComposer
      target={target}
      label={context.label}
      choices={context.scopes}
      scope={requested ?? initialScope ?? context.scopes[0]?.scope ?? GENERAL}
      isScopeFixed={requested !== undefined}
      selection={draft.selection}
      onSelect={onSelect}
      policy={settings.policy}
      caption={settings.caption}
      isLoadingSettings={settings.isLoading}
      onSaved={onEnd}
      onClose={onEnd}
    />
  );
}
