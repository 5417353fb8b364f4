import { useEffect, useState } from 'react';
import { profilePhotoTypes } from '#/api/iamRecords.ts';

interface OpenedPicture {
  file: File;
  /** Null if the file can't be opened as an image. */
  picture: HTMLImageElement | null;
}

/** Opens a file as an image; undefined while it loads, or if there is no file. */
export function useOpenedPicture(file: File | null): HTMLImageElement | null | undefined {
  const [opened, setOpened] = useState<OpenedPicture>();

  useEffect(() => {
    if (!file) return;
    const picture = new Image();
    let wanted = true;
    const settle = (result: HTMLImageElement | null) => {
      if (wanted) setOpened({ file, picture: result });
    };
    if (profilePhotoTypes.includes(file.type)) {
      picture.src = URL.createObjectURL(file);
      picture.decode().then(
        () => settle(picture),
        () => settle(null),
      );
    } else settle(null);
    return () => {
      wanted = false;
      URL.revokeObjectURL(picture.src);
    };
  }, [file]);

  return file && opened?.file === file ? opened.picture : undefined;
}
