import { useIsMutating } from '@tanstack/react-query';
import { Ruler } from 'lucide-react';
import { useState } from 'react';
import type { KvzDetail } from '../../core/contracts/kvz.ts';
import { formatReading } from '../../core/display/decimals.ts';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { KvzLengthForm } from './KvzLengthForm.tsx';
import { KVZ_FIGURES } from './kvzFigures.ts';

/** The only known cable length of a cabinet for which no cables are recorded. */
export function KvzCableLength({ kvz }: { readonly kvz: KvzDetail }) {
  const { t, locale } = useTexts();
  const [isOpen, setIsOpen] = useState(false);
  const isBusy = useIsMutating({ mutationKey: [KVZ_FIGURES] }) > 0;
  const close = () => setIsOpen(false);
  return (
    <>
      <div className="cable-meter">
        <p>
          {t('cableLength')}: <b>{formatReading(kvz.cableLength, locale) || t('notSpecified')}</b>
        </p>
        <IconButton
          icon={Ruler}
          label={t('editLength')}
          isRunning={isBusy}
          isExpanded={isOpen}
          onPress={() => setIsOpen(!isOpen)}
        />
      </div>
      {isOpen && <KvzLengthForm kvz={kvz} onSaved={close} onCancel={close} />}
    </>
  );
}
