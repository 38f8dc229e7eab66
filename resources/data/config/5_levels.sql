-- The levels of the map and of the events. The packer has put the documents of resources/stages into the
-- table source(name, document, star1, star2, star3).

-- Players meet them in the order of their file names, over and over.
CREATE TEMP TABLE document(id INTEGER PRIMARY KEY, document, star1, star2, star3);
INSERT INTO document(document, star1, star2, star3)
SELECT document, star1, star2, star3 FROM source ORDER BY name;

CREATE TEMP TABLE number AS
WITH RECURSIVE up(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM up WHERE n < 5700)
SELECT n, (n - 1) % (SELECT count(*) FROM document) + 1 AS id FROM up;

-- Every tenth level is hard.
INSERT INTO stageconfig_a
SELECT n, document, star1, star2, star3,
       n % 10 = 0, '0'
FROM number JOIN document USING(id) ORDER BY n;

-- Group B plays the first levels in another order and finds the tenth ordinary; the rest is as in group A.
INSERT INTO stageconfig_b
SELECT n, document.document, star1, star2, star3, 0, '0'
FROM number JOIN document ON document.id = number.id % (SELECT count(*) FROM document) + 1
WHERE n BETWEEN 6 AND 15 ORDER BY n;

INSERT INTO stage_config_activitynine
SELECT n, document, star1, star2, star3 FROM number JOIN document USING(id) WHERE n <= 20;

INSERT INTO stagechristmas
SELECT n, document, star1, star2, star3 FROM number JOIN document USING(id) WHERE n <= 60;

-- Five levels a day, each from a pool of its own; the ids have no gaps.
INSERT INTO dailystageconfig
SELECT n, document, star1, star2, star3, (n - 1) % 5 + 1 FROM number JOIN document USING(id) WHERE n <= 50;
