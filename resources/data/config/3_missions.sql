-- What a mission can ask for. The numbers are those that the level reports.
INSERT INTO missiondescribe VALUES
    (1, 'mission_describe_red'), (2, 'mission_describe_yellow'), (3, 'mission_describe_orange'),
    (4, 'mission_describe_blue'), (5, 'mission_describe_green'), (6, 'mission_describe_purple'),
    (7, 'mission_describe_ice'), (8, 'mission_describe_snow'), (9, 'mission_describe_chocolate'),
    (10, 'mission_describe_line'), (11, 'mission_describe_bomb'), (12, 'mission_describe_line_line'),
    (13, 'mission_describe_bomb_line'), (14, 'mission_describe_colour_line'),
    (15, 'mission_describe_bomb_bomb'), (16, 'mission_describe_colour_bomb'),
    (17, 'mission_describe_colour_colour'), (18, 'mission_describe_colour'),
    (19, 'mission_describe_colourstone'), (23, 'mission_describe_win'), (24, 'mission_describe_star');

-- id, targets, difficulty, award, prices for skipping, from which level on, title. Difficulty 1 takes a
-- quarter of an hour of play, 2 an evening, 3 two or three days.
INSERT INTO missionconfig VALUES
    (101, '1=60', 1, 'Gold=15', '10+20+30', 1, 'mission_title_collector'),
    (102, '4=60', 1, 'Gold=15', '10+20+30', 1, 'mission_title_collector'),
    (103, '5=60', 1, 'Gold=15', '10+20+30', 1, 'mission_title_collector'),
    (104, '10=8', 1, 'Goods_2=1', '10+20+30', 1, 'mission_title_maker'),
    (105, '23=2', 1, 'Gold=20', '10+20+30', 1, 'mission_title_winner'),
    (106, '11=4', 1, 'Goods_6=1', '10+20+30', 5, 'mission_title_maker'),
    (201, '2=150+3=150', 2, 'Gold=35', '20+40+60', 1, 'mission_title_collector'),
    (202, '24=12', 2, 'Goods_5=1+Gold=20', '20+40+60', 1, 'mission_title_star'),
    (203, '10=15+11=8', 2, 'Goods_3=1', '20+40+60', 5, 'mission_title_maker'),
    (204, '18=4', 2, 'Gold=40', '20+40+60', 8, 'mission_title_maker'),
    (205, '13=3+12=3', 2, 'Goods_4=1', '20+40+60', 10, 'mission_title_mixer'),
    (206, '7=60', 2, 'Gold=40', '20+40+60', 20, 'mission_title_breaker'),
    (301, '23=15', 3, 'Gold=100', '50+80+120', 1, 'mission_title_winner'),
    (302, '24=40', 3, 'Gold=80+Goods_1=1', '50+80+120', 1, 'mission_title_star'),
    (303, '14=4+16=2', 3, 'EnergyTime=2+Gold=50', '50+80+120', 10, 'mission_title_mixer'),
    (304, '1=300+2=300+6=300', 3, 'Gold=90+Goods_3=1', '50+80+120', 10, 'mission_title_collector'),
    (305, '17=1+15=5', 3, 'Gold=80+Goods_7=1', '50+80+120', 20, 'mission_title_mixer');
