// Every file that names a `sender`.
import './body/client.ts';
import './drinks/client.ts';
import './feelings/client.ts';
import './feelings/drawing/stretchSaver.ts';
import './medicines/client.ts';
import './remedies/client.ts';
import './symptoms/client.ts';
import './symptoms/drawing/client.ts';
