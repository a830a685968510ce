import { Construction } from 'lucide-react';
import { useTexts } from '../../translations/useTexts.ts';
import { CollapsibleSection } from './CollapsibleSection.tsx';

interface Props {
  /** Names a part of a screen, which then takes a single line. */
  readonly title?: string;
}

/** Keeps the place of a screen, or of a part of one, that isn't built yet. */
export function ComingScreen({ title }: Props) {
  const { t } = useTexts();
  const hint = t('screenNav.modules.hint');
  if (title !== undefined) {
    return (
      <CollapsibleSection
        title={
          <>
            {title}
            <span className="badge">{t('screenNav.projectTiles.comingSoon')}</span>
          </>
        }
      >
        <p>{hint}</p>
      </CollapsibleSection>
    );
  }
  return (
    <section className="panel empty-state">
      <Construction size={32} aria-hidden />
      <p>{hint}</p>
    </section>
  );
}
