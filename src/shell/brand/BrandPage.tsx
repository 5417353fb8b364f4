/*
 * Displays the logo in its color and mono forms, at several sizes and on fixed light and dark
 * backgrounds, with its colors and download links. Both forms are SVG strings from logoFiles.ts,
 * and svgDataUrl turns them into addresses that serve the images and the downloads alike. The page
 * therefore needs no separate image files, and a change to the logo reaches the previews and the
 * downloads together.
 */
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { usePageTitle } from '#/ui/frame/pageTitle.tsx';
import { Text } from '#/ui/kit/Text.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import styles from './BrandPage.module.css';
import { logoColorSvg, logoMonoSvg, svgDataUrl } from './logoFiles.ts';

/**
 * Width and height in pixels. Each size is also a React key, so none may appear twice.
 */
const logoSizes = [128, 64, 32, 16];

/**
 * The color is both painted and printed as text. The same values are written out again in
 * logoFiles.ts, so a new logo color has to be entered in both places.
 */
const brandPalette = [
  { name: 'Lilac', color: '#5A45E0' },
  { name: 'Moss', color: '#557A2C' },
  { name: 'Mono', color: '#0F172A' },
];

/** Neither the logos nor their backgrounds follow the theme. */
const previews = [
  { label: 'Color on light', svg: logoColorSvg, background: '#fff' },
  { label: 'Color on dark', svg: logoColorSvg, background: '#1a1a2e' },
  { label: 'Mono on light', svg: logoMonoSvg, background: '#fff' },
  { label: 'Mono on dark', svg: logoMonoSvg, background: '#1a1a2e' },
];

/**
 * Text labels double as React keys in the previews and the palette, so they must stay distinct
 * within each list.
 */
export function BrandPage() {
  usePageTitle('Brand');
  return (
    <PageFrame>
      <PageHeader title="Brand" summary="Ostrel logo — Paper Notch" />
      <LogoSizes label="Color" svg={logoColorSvg} />
      <LogoSizes label="Mono" svg={logoMonoSvg} />
      <SectionCard title="Background Preview">
        <div className={styles.previews}>
          {previews.map(({ label, svg, background }) => (
            <div key={label} className={styles.preview} style={{ background }}>
              <img src={svgDataUrl(svg)} alt={label} width={64} height={64} />
            </div>
          ))}
        </div>
      </SectionCard>
      <SectionCard title="Color Palette">
        <div className={styles.row}>
          {brandPalette.map(({ name, color }) => (
            <div key={name} className={styles.swatch}>
              <div className={styles.paint} style={{ background: color }} />
              <Text variant="caption">{name}</Text>
              <Text variant="caption" color="subtle">
                {color}
              </Text>
            </div>
          ))}
        </div>
      </SectionCard>
      <SectionCard title="Download">
        <div className={styles.row}>
          <a href={svgDataUrl(logoColorSvg)} download="ostrel-logo.svg">
            Color SVG
          </a>
          <a href={svgDataUrl(logoMonoSvg)} download="ostrel-logo-mono.svg">
            Mono SVG
          </a>
        </div>
      </SectionCard>
    </PageFrame>
  );
}

/**
 * One card with the same SVG at each of the logoSizes. The drawing has a square viewBox, so equal
 * width and height scale it without empty margins.
 */
function LogoSizes({ label, svg }: { label: string; svg: string }) {
  return (
    <SectionCard title={label}>
      <div className={styles.row}>
        {logoSizes.map((size) => (
          <figure key={size} className={styles.logo}>
            <img src={svgDataUrl(svg)} alt={`${label} ${size}px`} width={size} height={size} />
            <Text variant="caption" color="subtle" as="figcaption">
              {size}px
            </Text>
          </figure>
        ))}
      </div>
    </SectionCard>
  );
}
