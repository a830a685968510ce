/*
 * Lets the user choose a language and applies it at once, before it is saved. With a connection,
 * the choice goes to the server and the updated user is passed up through `onUser`. Without one,
 * it is kept on the device, from where `deliverLanguageMode` sends it later. The selection is
 * locked while a change or a decisive session check is running.
 */
import { useIsFetching, useMutation, useQueryClient } from '@tanstack/react-query';
import { useRef } from 'react';
import { queryKeys } from '../../core/api/queryKeys.ts';
import type { LanguageMode, User } from '../../core/contracts/accounts.ts';
import { useIsOnline } from '../../core/platform/useIsOnline.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { LanguageSelect } from '../../core/ui/LanguageSelect.tsx';
import { useReturningFocus } from '../../core/ui/useReturningFocus.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import { applyLanguageMode, currentLanguageMode } from '../../translations/languageMode.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { keepLanguageMode, saveLanguageMode } from './languagePreference.ts';

interface Props {
  readonly user: User;
  readonly onUser: (user: User) => void;
}

export function LanguageSettings({ user, onUser }: Props) {
  const { t } = useTexts();
  const cache = useQueryClient();
  const vault = useOfflineLayer();
  const { localOnly } = useOfflineData();
  const isOnline = useIsOnline();
  // While the session is being checked, it is unknown whether the choice can be sent to the server.
  const isAskingServer = useIsFetching({ queryKey: queryKeys.session() }) > 0 && localOnly && isOnline;

  const change = useMutation({
    async mutationFn(mode: LanguageMode): Promise<User | undefined> {
      // Undefined tells `onSuccess` that there is no updated user, which is the normal result for
      // a choice kept on the device.
      if (!localOnly) return saveLanguageMode(cache, vault, user.id, mode);
      await keepLanguageMode(vault, mode);
      return undefined;
    },
    onMutate: (mode) => applyLanguageMode(mode, true),
    onSuccess: (saved, mode) => {
      // If the connection was lost just now, the vault has been opened again, which may have restored the previous
      // language.
      applyLanguageMode(saved?.languageMode ?? mode, true);
      // The parent's user stays as it is after an offline choice, so it still holds the language
      // last known from the server.
      if (saved) onUser(saved);
    },
    // Undoes the early switch made in `onMutate`.
    onError: () => applyLanguageMode(user.languageMode),
  });

  // A second choice has to wait, so two changes from this panel can't overlap.
  const isHeld = change.isPending || isAskingServer;
  const panel = useRef<HTMLElement>(null);
  useReturningFocus(panel, isHeld);

  return (
    <section ref={panel} className="panel">
      <h2>{t('language')}</h2>
      <p className="soft">{t('languageIntro')}</p>
      <LanguageSelect
        mode={currentLanguageMode()}
        onChange={(mode) => change.mutate(mode)}
        disabled={isHeld}
      />
      {change.isSuccess && (
        <p role="status" className="done-note">
          {t('saved')}
        </p>
      )}
      <ErrorAlert error={change.error} />
    </section>
  );
}
