/*
 * Shows the dialog for counting installed cassettes, with 14 planned and two icon buttons as extra
 * actions. The buttons have no handlers. Saving waits a moment and then keeps the new count in the
 * state, from where it flows back into the dialog.
 */
import { Camera, MessageSquare } from 'lucide-react';
import { useState } from 'react';
import { CassetteCountDialog } from '../../src/editing/CassetteCountDialog.tsx';
import { useTexts } from '../../src/translations/useTexts.ts';
import { waitForServer } from './waitForServer.ts';

export function Cassettes() {
  const { t } = useTexts();
  const [installed, setInstalled] = useState(3);
  return (
    <section className="panel">
      <h2>{t('installedCassettes')}</h2>
      <CassetteCountDialog
        planned={14}
        installed={installed}
        actions={
          <>
            <button type="button" className="icon" aria-label={t('photos.add')}>
              <Camera size={22} aria-hidden />
            </button>
            <button type="button" className="icon" aria-label={t('addComment')}>
              <MessageSquare size={22} aria-hidden />
            </button>
          </>
        }
        onSave={async (count) => {
          // The promise given to the dialog settles only after the wait and the new count, so a
          // saving state can be seen.
          await waitForServer();
          setInstalled(count);
        }}
      />
    </section>
  );
}
