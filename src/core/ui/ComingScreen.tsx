import { Construction } from 'lucide-react';
import { useTexts } from '../../translations/useTexts.ts';

/** Keeps the place of a screen that isn't built yet. */
export function ComingScreen() {
  const { t } = useTexts();
  return (
    <section className="panel empty-state">
      <Construction size={32} aria-hidden />
      <p>{t('screenNav.modules.hint')}</p>
    </section>
  );
}
